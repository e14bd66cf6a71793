import type { ComponentChildren } from 'preact';
import { Button, NoticeLine, Panel } from '../../ui/controls';
import type { Notice } from '../../ui/notice';
import styles from './machine.module.css';

interface MachineFrameProps {
  /** After the maker's name. */
  title: string;
  line: string;
  notice: Notice;
  onClose(): void;
  /** Three columns. */
  children: ComponentChildren;
}

/** The window of a machine in the hideout. */
export function MachineFrame({ title, line, notice, onClose, children }: MachineFrameProps) {
  return (
    <div class={styles.machine}>
      <header class={styles.top}>
        <div>
          <h1>
            <span>ZORAR</span> {title}
          </h1>
          <p>{line}</p>
        </div>
        <Button onClick={onClose}>Close (Esc)</Button>
      </header>
      <div class={styles.notice}>
        <NoticeLine notice={notice} />
      </div>
      <div class={styles.columns}>{children}</div>
    </div>
  );
}

interface Choice {
  id: number;
  name: string;
  detail: string;
}

interface ChoiceListProps {
  title: string;
  choices: readonly Choice[];
  selected: number | null;
  /** Shown in place of an empty list. */
  none: string;
  onChoose(id: number): void;
}

/** What can be put into the machine. */
export function ChoiceList({ title, choices, selected, none, onChoose }: ChoiceListProps) {
  return (
    <Panel class={styles.choices} title={title} aside={choices.length || undefined}>
      {choices.map(({ id, name, detail }) => (
        <button key={id} type="button" aria-pressed={id === selected} onClick={() => onChoose(id)}>
          <b>
            <bdi>{name}</bdi>
          </b>
          <span>{detail}</span>
        </button>
      ))}
      {choices.length === 0 && <p>{none}</p>}
    </Panel>
  );
}
