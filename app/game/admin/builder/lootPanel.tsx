import { Select } from '../../ui/controls';
import { uiConfirm } from '../dialog';
import type { LootLists } from '../lootLists';
import styles from './builder.module.css';
import type { KindButton } from './catalogue';
import type { Desk } from './desk';
import type { LootEditor } from './lootEditor';
import {
  CameraHint,
  Hint,
  KindGrid,
  LiftRange,
  type LiveLines,
  MainTools,
  PanelBox,
  PresetRow,
  RotationRange,
  ScaleRange,
  SnapRow,
  StackCheck,
  Tool,
} from './panelParts';

interface LootPanelProps {
  desk: Desk;
  lines: LiveLines;
  containers: readonly KindButton[];
  lists: LootLists;
  editor: Pick<LootEditor, 'lbOpenEditor'>;
}

export function LootPanel({ desk, lines, containers, lists, editor }: LootPanelProps) {
  const { bTool, lbSel } = desk.state;
  const chosen = lists.lbLists.find(({ id }) => id === lbSel);

  async function remove() {
    if (!chosen) return;
    const question = `Liste "${chosen.name}" löschen? Behälter mit dieser Liste sind danach leer.`;
    const options = { title: 'Liste löschen', okText: 'Löschen', danger: true };
    if (await uiConfirm(question, options)) lists.remove(chosen.id);
  }

  return (
    <PanelBox title="Loot Builder" desk={desk} lines={lines}>
      <Hint>
        F3 schließen · Linksklick setzt bzw. löscht bzw. weist die gewählte Liste zu · Mausrad dreht · Shift +
        Mausrad skaliert · Im Spiel öffnet man Behälter mit F · Schießen ist aus
      </Hint>
      <MainTools desk={desk} />
      <Tool on={bTool === 'lassign'} onClick={() => desk.use('lassign')}>
        Liste zuweisen
      </Tool>
      <h3 class={styles.title}>Loot-Liste (neue Behälter / "Liste zuweisen")</h3>
      <Select
        label="Loot-Liste"
        value={String(chosen?.id ?? 0)}
        options={[
          ['0', '(keine Liste)'],
          ...lists.lbLists.map(
            ({ id, name, entries }) => [String(id), `${name} · ${entries.length} Items`] as const,
          ),
        ]}
        onChange={(id) => desk.set({ lbSel: Number(id) || 0 })}
      />
      <div class={styles.row}>
        <Tool onClick={() => editor.lbOpenEditor()}>Neu</Tool>
        <Tool disabled={!chosen} onClick={() => chosen && editor.lbOpenEditor(chosen)}>
          Bearbeiten
        </Tool>
        <Tool danger disabled={!chosen} onClick={remove}>
          Löschen
        </Tool>
      </div>
      <p
        class={styles.info}
        ref={(line) => {
          lines.info = line;
        }}
      />
      <h3 class={styles.title}>Behälter</h3>
      <KindGrid buttons={containers} desk={desk} />
      <RotationRange desk={desk} />
      <ScaleRange desk={desk} />
      <LiftRange desk={desk} />
      <PresetRow desk={desk} />
      <SnapRow desk={desk} />
      <StackCheck desk={desk} />
      <CameraHint />
    </PanelBox>
  );
}
