import { createListIcon } from '../items/itemPicture';
import type { LootTypes } from '../items/itemTypes';
import type { ItemIcons } from '../models/itemIcons';
import { Bar, Button, Panel } from '../ui/controls';
import { fmt2 } from '../ui/format';
import { hearKeys } from '../ui/keyOrder';
import { isHeldBeside, letGo, moveFocus } from '../ui/keys';
import { mountView } from '../ui/view';
import styles from './fuelPanel.module.css';
import { type Can, type FuelReading, isFull } from './fuelReading';

const AMBER = '#f2c14e';

interface FuelPanelEnv {
  types: LootTypes;
  icons: Pick<ItemIcons, 'itemIcon'>;
  /** Text of the key that fuels. */
  key(): string;
  /** Another window lies over the pump. */
  covered(): boolean;
  onCan(can: Can): void;
  onMain(): void;
  onClose(): void;
}

interface Shown {
  reading: FuelReading;
  /** Chosen cans by the text of their ids. */
  selected: ReadonlyMap<string, unknown>;
  status: string;
  fuelOn: boolean;
}

/** The front of the pump: price, amount, litres, cans and tank. */
export function createFuelPanel({ types, icons, key, covered, onCan, onMain, onClose }: FuelPanelEnv) {
  const view = mountView('fuelPanel');
  view.root.classList.add(styles.place);
  const iconFor = createListIcon({ getIcon: icons.itemIcon });

  const share = ({ f, cap }: Pick<FuelReading, 'f' | 'cap'>) => (cap > 0 ? Math.min(1, f / cap) : 0);

  function CanTile({ can, chosen }: { can: Can; chosen: boolean }) {
    const row = types.lootTypesAll.get(can.code);
    return (
      <button
        type="button"
        class={styles.can}
        aria-pressed={chosen}
        disabled={isFull(can)}
        onClick={() => onCan(can)}
      >
        <span class={styles.icon}>{row ? iconFor(row) : '⛽'}</span>
        <b>{row?.name || can.code}</b>
        <small>
          {fmt2(can.f)} / {can.cap} L
        </small>
        <Bar share={share(can)} color={AMBER} />
      </button>
    );
  }

  /** Under another window no key reaches the buttons: fuel costs money. */
  function rest() {
    view.root.inert = covered();
    // The browser takes the focus away only with the next frame.
    if (view.root.inert && view.root.contains(document.activeElement)) letGo();
  }

  // Walking and driving go on, so the game would have these keys: here they choose cans as in every other window.
  hearKeys('window', (event) => {
    const { type, code, target, repeat } = event;
    rest();
    if (!view.shown || covered() || type !== 'keydown') return false;
    if (isHeldBeside(event, 'Alt', 'Control', 'Meta')) return false;
    const reached = target instanceof HTMLElement && view.root.contains(target) ? target : null;
    if (code === 'Tab') moveFocus(view.root, event.shiftKey ? -1 : 1);
    else if (code !== 'Space' || !reached) return false;
    else if (!repeat) reached.click();
    event.preventDefault();
    return true;
  });

  return {
    show: view.show,
    hide: view.hide,
    /** Between the keys as well, since a window may close by a click. */
    rest,
    draw({ reading, selected, status, fuelOn }: Shown) {
      const { ppl, c, l, foot, cans, f, cap } = reading;
      view.draw(
        <Panel class={styles.panel} title="Zapfsäule" aside={`${fmt2(ppl)} $/L`}>
          <dl class={styles.display}>
            <dt>Betrag</dt>
            <dd>{c} $</dd>
            <dt>Menge</dt>
            <dd>{fmt2(l)} L</dd>
          </dl>
          {(foot || cans.length > 0) && (
            <div class={styles.cans}>
              {cans.map((can) => (
                <CanTile key={can.id} can={can} chosen={!isFull(can) && selected.has(String(can.id))} />
              ))}
              {cans.length === 0 && <span class={styles.none}>Kein Kanister</span>}
            </div>
          )}
          <footer class={styles.foot}>
            {!foot && <Bar share={share(reading)} color={AMBER} />}
            <p>
              <span>{!foot && `Tank ${fmt2(f)} / ${cap} L`}</span>
              <span role="status">{status}</span>
            </p>
            <div class={styles.buttons}>
              <Button kind="main" onClick={onMain}>
                {fuelOn ? '■ Beenden' : `▶ Tanken (${key()} halten)`}
              </Button>
              <Button onClick={onClose}>Schließen</Button>
            </div>
          </footer>
        </Panel>,
      );
    },
  };
}
