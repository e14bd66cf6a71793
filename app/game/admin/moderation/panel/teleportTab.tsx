import { toNumber } from '../../../sim/math';
import { Button, Select } from '../../../ui/controls';
import styles from './modPanel.module.css';
import { NumberField } from './numberField';
import { type PanelDesk, type PanelTab, playerOptions, typedNumber } from './panelTab';

/** Takes the chosen player to another one or to a place. */
export function createTeleportTab(desk: PanelDesk): PanelTab {
  /** Where the chosen player is. */
  let ppPos: { id: number; x: number; z: number } | undefined;
  let to = 0;
  let x = '';
  let z = '';

  /** Oneself can't be fetched. */
  function withOther(action: (other: number) => void) {
    if (desk.target === desk.ownId) desk.note('Das bist du selbst', false);
    else if (desk.target) action(desk.target);
  }

  function toPlace() {
    const place = { x: typedNumber(x), z: typedNumber(z) };
    if (place.x === undefined || place.z === undefined) desk.note('Bitte X und Z als Zahl angeben', false);
    else desk.send('tp', { id: desk.target, ...place });
  }

  const chosen = () => (desk.players.some(({ id }) => id === to) ? to : (desk.players[0]?.id ?? 0));

  return {
    ofPlayer: true,
    load(player) {
      if (ppPos?.id !== player) ppPos = undefined;
    },
    replies: {
      pos(message) {
        const id = toNumber(message.id);
        if (id === desk.target) ppPos = { id, x: toNumber(message.x), z: toNumber(message.z) };
      },
    },
    draw: () => (
      <>
        <p class={styles.hint}>Der oben gewählte Spieler wird teleportiert.</p>
        <section class={styles.group}>
          <h3>Aktuelle Position</h3>
          <p class={styles.value}>{ppPos ? `X ${ppPos.x}  ·  Z ${ppPos.z}` : '–'}</p>
        </section>
        <section class={styles.group}>
          <h3>Zu einem Spieler</h3>
          <div class={styles.line}>
            <Select
              label="Zu einem Spieler"
              options={playerOptions(desk)}
              value={String(chosen())}
              onChange={(id) => {
                to = Number(id);
              }}
            />
            <Button onClick={() => chosen() && desk.send('tp', { id: desk.target, to: chosen() })}>
              Teleportieren
            </Button>
          </div>
          <div class={styles.line}>
            <Button onClick={() => withOther((id) => desk.send('tp', { id, to: desk.ownId }))}>
              Zu mir holen
            </Button>
            <Button onClick={() => withOther((id) => desk.send('tp', { id: desk.ownId, to: id }))}>
              Zu ihm gehen
            </Button>
          </div>
        </section>
        <section class={styles.group}>
          <h3>Zu Koordinaten</h3>
          <div class={styles.line}>
            <NumberField
              value={x}
              placeholder="X"
              label="X"
              onText={(text) => {
                x = text;
              }}
              onEnter={toPlace}
            />
            <NumberField
              value={z}
              placeholder="Z"
              label="Z"
              onText={(text) => {
                z = text;
              }}
              onEnter={toPlace}
            />
            <Button onClick={toPlace}>Teleportieren</Button>
            <Button
              kind="link"
              disabled={!ppPos}
              onClick={() => {
                if (!ppPos) return;
                [x, z] = [String(ppPos.x), String(ppPos.z)];
                desk.redraw();
              }}
            >
              Position übernehmen
            </Button>
          </div>
        </section>
      </>
    ),
  };
}
