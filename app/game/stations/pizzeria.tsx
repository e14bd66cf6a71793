import { Button, NoticeLine } from '../ui/controls';
import { fmtClock } from '../ui/format';
import { createNotice } from '../ui/notice';
import { mountView } from '../ui/view';
import { WindowFrame } from '../ui/windowFrame';
import { createWish } from '../ui/wish';
import { fitCanvas } from '../world/minimap';
import type { DrawPizzaMap } from './deliveryMap';
import styles from './pizzeria.module.css';
import { PizzaBox, Tray } from './pizzeriaArt';
import {
  createTrayWatch,
  EMPTY_RACK,
  type Rack,
  readRack,
  type Slot,
  secondsLeft,
  shownSlot,
  timeTexts,
} from './pizzeriaRack';
import type { StationLink, StationWindow } from './station';

/** How long a notice stays, and how often the countdowns go on, ms. */
const NOTICE_TIME = 6000;
const TICK = 500;
/** The picture of the world may still be in the making when the window opens, ms. */
const MAP_READY = 450;
const MAP_HEIGHT = 250;

export interface Pizzeria extends StationWindow {
  /** The rack is another one than the last answer told. */
  askAgain(): void;
}

/** The counter that hands out deliveries: its warming rack, and the way to the chosen address. */
export function createPizzeriaUi(link: StationLink, drawPizzaMap: DrawPizzaMap): Pizzeria {
  const view = mountView('zqpizza');
  const notice = createNotice(drawWindow);
  const wish = createWish((text) => say(text, false));
  let rack = EMPTY_RACK;
  /** The place whose address was chosen. */
  let chosen: number | null = null;
  const askRack = () => link.send('open');
  const watchTrays = createTrayWatch(askRack);
  let ticking: ReturnType<typeof setInterval> | undefined;

  const say = (text: string, ok = true) => notice.say(text, ok, NOTICE_TIME);

  function press(a: 'pz_take' | 'pz_cancel', fields?: { slot: number }) {
    if (!wish.isFree) return;
    notice.clear();
    wish.make(() => link.send(a, fields));
    drawWindow();
  }

  function choose({ i }: Slot) {
    chosen = i;
    draw();
  }

  function draw() {
    drawWindow();
    drawMap();
  }

  function drawWindow() {
    if (!view.shown) return;
    const shown = shownSlot(rack, chosen);
    view.root.toggleAttribute('data-busy', wish.underWay);
    view.draw(
      <WindowFrame
        class={styles.window}
        title="Pizzeria"
        closeText="Close (Esc)"
        width={1240}
        onClose={close}
      >
        <div class={styles.hints}>
          <p>
            {rack.active === null
              ? `Pick a pizza from the warming rack and bring it to the address. A new one arrives ${fmtClock(rack.refill)} after each delivery.`
              : 'You are on a delivery. Finish it or put the pizza back.'}
          </p>
          <NoticeLine notice={notice} />
        </div>
        <div class={styles.body}>
          <div class={styles.rack}>
            {rack.slots.map((slot) =>
              slot.state === 'cooling' ? (
                <CoolingCard key={slot.i} slot={slot} />
              ) : (
                <PizzaCard
                  key={slot.i}
                  slot={slot}
                  rack={rack}
                  isShown={slot === shown}
                  onChoose={() => choose(slot)}
                  onTake={() => press('pz_take', { slot: slot.i })}
                  onPutBack={() => press('pz_cancel')}
                />
              ),
            )}
          </div>
          <h3 class={styles.way}>
            {shown ? 'Delivery address' : 'City map'}
            <small>
              {shown
                ? `${shown.dir} · ${shown.dist} m from the counter`
                : 'Click a pizza to see where it has to go'}
            </small>
          </h3>
          <div class={styles.map}>
            <canvas />
          </div>
        </div>
      </WindowFrame>,
    );
  }

  function drawMap() {
    const canvas = view.shown && view.root.querySelector('canvas');
    if (!canvas) return;
    const grow = Number(document.documentElement.style.getPropertyValue('--grow')) || 1;
    const width = canvas.parentElement?.clientWidth || 600;
    const g = fitCanvas(canvas, width, MAP_HEIGHT, devicePixelRatio * grow);
    const shown = shownSlot(rack, chosen);
    if (shown && Number.isFinite(shown.x) && Number.isFinite(shown.z)) {
      const { x, z, dir, dist } = shown;
      drawPizzaMap(g, width, MAP_HEIGHT, { x, z, counter: rack.counter, label: `${dir} ${dist} m` });
      return;
    }
    g.fillStyle = '#1a1e27';
    g.fillRect(0, 0, width, MAP_HEIGHT);
    g.fillStyle = '#6d7789';
    g.font = '15px Barlow, sans-serif';
    g.textAlign = 'center';
    g.fillText('No address selected', width / 2, MAP_HEIGHT / 2);
  }

  function close() {
    if (!view.shown) return;
    clearInterval(ticking);
    wish.answered();
    view.hide();
    link.closed();
  }

  addEventListener('resize', drawMap);

  return {
    get isOpen() {
      return view.shown;
    },
    open() {
      view.show();
      ticking = setInterval(() => {
        watchTrays(rack, performance.now());
        drawWindow();
      }, TICK);
      setTimeout(drawMap, MAP_READY);
    },
    close,
    onDialog(dialog) {
      const { active } = rack;
      rack = readRack(rack, dialog, performance.now());
      // The rack is asked for in between as well.
      if (rack.active !== active) wish.answered();
      chosen = shownSlot(rack, chosen)?.i ?? null;
      draw();
    },
    notice: (text, ok = false) => say(text, ok),
    answers: { err: wish.answered },
    askAgain: () => void askRack(),
  };
}

function CoolingCard({ slot }: { slot: Slot }) {
  return (
    <article class={styles.card} data-cooling>
      <Tray />
      <h4>Tray empty</h4>
      <strong>{fmtClock(secondsLeft(slot, performance.now()))}</strong>
      <small>Next pizza is being prepared</small>
      <Button disabled>Waiting</Button>
    </article>
  );
}

interface PizzaCardProps {
  slot: Slot;
  rack: Rack;
  /** The map shows its address. */
  isShown: boolean;
  onChoose(): void;
  onTake(): void;
  onPutBack(): void;
}

function PizzaCard({ slot, rack, isShown, onChoose, onTake, onPutBack }: PizzaCardProps) {
  const isActive = slot.state === 'active';
  return (
    <article
      class={styles.card}
      data-active={isActive || undefined}
      data-shown={isShown || undefined}
      onClick={({ target }) => target instanceof Element && !target.closest('button') && onChoose()}
      // Whoever goes from button to button with the keyboard sees the way as well.
      onFocusCapture={({ target }) =>
        target instanceof Element && target.matches(':focus-visible') && onChoose()
      }
    >
      <PizzaBox />
      {isActive && <em>On the road</em>}
      <h4>
        <b>{slot.dir}</b> {slot.dist} m
      </h4>
      <strong>${slot.pay}</strong>
      {timeTexts(slot, rack).map((text) => (
        <small key={text}>{text}</small>
      ))}
      {isActive ? (
        <Button key="back" onClick={onPutBack}>
          Put back
        </Button>
      ) : (
        <Button
          key="take"
          kind={isShown ? 'main' : undefined}
          disabled={rack.active !== null}
          onClick={onTake}
        >
          Take order
        </Button>
      )}
    </article>
  );
}
