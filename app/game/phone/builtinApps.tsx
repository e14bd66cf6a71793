import { render } from 'preact';
import { clamp } from '../sim/math';
import { fmtWhole } from '../ui/format';
import { notchesOf } from '../ui/wheel';
import type { AppApi, AppInstance, PhoneApp, PhoneContext } from './appTypes';
import styles from './builtinApps.module.css';
import { placeOf } from './placeOf';

/** A white line drawing on a grid of 24 × 24. */
export const Icon = ({ path }: { path: string }) => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d={path} />
  </svg>
);

/** A framed picture with a sun and hills. */
export const PICTURE = 'M3 5h18v14H3zM3 16l5-5 4 4 3-3 6 6M17 9a1.5 1.5 0 1 1-3 0 1.5 1.5 0 0 1 3 0';

const gradient = (from: string, to: string) => `linear-gradient(135deg, ${from}, ${to})`;

/** What comes with the phone, cell by cell. */
export const BUILTIN_APPS: readonly PhoneApp[] = [
  {
    id: 'camera',
    name: 'Camera',
    icon: <Icon path="M3 8h4l2-3h6l2 3h4v11H3zM16 13a4 4 0 1 1-8 0 4 4 0 0 1 8 0" />,
    color: gradient('#6b7a90', '#334155'),
    start: (api) => api.camera(true),
  },
  {
    id: 'photos',
    name: 'Photos',
    icon: <Icon path={PICTURE} />,
    color: gradient('#a78bfa', '#6d28d9'),
    render: photosApp,
  },
  {
    id: 'gps',
    name: 'GPS',
    icon: <Icon path="M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0M12 6l3 6-3 6-3-6z" />,
    color: gradient('#4ade80', '#15803d'),
    render: gpsApp,
  },
  {
    id: 'wallet',
    name: 'Wallet',
    icon: <Icon path="M3 7h18v12H3zM3 7l12-3v3M15 11h6v4h-6zM17.5 13h.1" />,
    color: gradient('#fbbf24', '#b45309'),
    render: walletApp,
  },
  {
    id: 'tagfeed',
    name: '',
    icon: <i />,
    color: '#ffffff0a',
    // Keeps the cell of the social network until that joins.
    start() {},
  },
  {
    id: 'flash',
    name: 'Flashlight',
    icon: <Icon path="M7 3h10v4l-2 4v10H9V11L7 7zM7 7h10M12 13v3" />,
    color: gradient('#facc15', '#b45309'),
    start: (api) => api.toggleLight(),
  },
];

function photosApp(area: HTMLElement, _context: PhoneContext, api: AppApi): AppInstance {
  /** Id of the photo that is looked at: new ones come in front of it. */
  let selected: string | undefined;
  let single = false;
  let drawn = api.photos();

  const place = () => placeOf(api.photos(), selected);
  const select = (at: number) => {
    selected = api.photos().at(at)?.id;
  };

  function step(by: number) {
    const count = api.photos().length;
    select((place() + by) % count);
  }

  function remove() {
    const at = place();
    const photo = api.photos()[at];
    if (photo) api.delPhoto(photo.id);
    const count = api.photos().length;
    select(Math.min(at, count - 1));
    if (count === 0) single = false;
  }

  function draw() {
    const photos = api.photos();
    drawn = photos;
    const at = place();
    const photo = photos[at];
    selected = photo?.id;
    if (!photo) {
      api.setHint('⌫ Back');
      render(
        <>
          <h2 class={styles.title}>PHOTOS</h2>
          <p class={styles.nothing}>
            No photos yet.
            <br />
            Take some with Camera.
          </p>
        </>,
        area,
      );
    } else if (single) {
      api.setHint('←→ Photo · Del Delete · ⌫ Grid');
      render(
        <div class={styles.single}>
          <img src={photo.data} alt="" data-photo={photo.id} />
          <footer>
            {at + 1} / {photos.length}
            <button key={photo.id} type="button" title="Delete" data-delete>
              <Icon path="M4 7h16M9 7V4h6v3M6 7l1 13h10l1-13M10 11v5M14 11v5" />
            </button>
          </footer>
        </div>,
        area,
      );
    } else {
      api.setHint('←↑↓→ Select · Enter Open · ⌫ Back');
      render(
        <>
          <h2 class={styles.title}>
            PHOTOS
            <small data-full={photos.length >= api.maxPhotos}>
              {photos.length}/{api.maxPhotos}
            </small>
          </h2>
          <div class={styles.photos}>
            {photos.map(({ id, data }) => (
              <img key={id} src={data} alt="" data-photo={id} data-selected={id === photo.id} />
            ))}
          </div>
        </>,
        area,
      );
      area.querySelector('[data-selected="true"]')?.scrollIntoView({ block: 'nearest' });
    }
  }

  function gridKey(code: string): boolean {
    const last = api.photos().length - 1;
    const steps: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -2, ArrowDown: 2 };
    if (Object.hasOwn(steps, code)) select(clamp(place() + steps[code], 0, last));
    else if (code === 'Enter' || code === 'NumpadEnter') single = true;
    else return false;
    return true;
  }

  function singleKey(code: string): boolean {
    if (code === 'ArrowLeft') step(-1);
    else if (code === 'ArrowRight') step(1);
    else if (code === 'Backspace') single = false;
    return true;
  }

  draw();
  return {
    update() {
      // The last shot may have been on its way into the store.
      if (api.photos() !== drawn) draw();
    },
    key({ code, repeat }) {
      if (code === 'Delete') {
        if (!repeat) remove();
      } else if (api.photos().length === 0) return false;
      else if (!(single ? singleKey(code) : gridKey(code))) return false;
      draw();
      return true;
    },
    click(target) {
      const photo = target.closest<HTMLElement>('[data-photo]');
      if (target.closest('[data-delete]')) remove();
      else if (photo) {
        selected = photo.dataset.photo;
        single = !single;
      } else return;
      draw();
    },
    wheel(dy, event) {
      if (single && api.photos().length > 0) {
        step(notchesOf(event));
        draw();
      } else area.querySelector(`.${styles.photos}`)?.scrollBy(0, dy);
    },
  };
}

const WINDS = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'];

/** "NE · 44°" */
function headingText(heading: number): string {
  const degrees = ((heading % 360) + 360) % 360;
  return `${WINDS[Math.round(degrees / 45) % WINDS.length]} · ${Math.round(degrees)}°`;
}

function gpsApp(area: HTMLElement, first: PhoneContext): AppInstance {
  function update({ heading = 0, x, z }: PhoneContext) {
    render(
      <>
        <h2 class={styles.title}>GPS</h2>
        <div class={styles.dial}>
          <b>N</b>
          <b>E</b>
          <b>S</b>
          <b>W</b>
          <i style={{ transform: `rotate(${heading}deg)` }} />
        </div>
        <dl class={styles.rows}>
          <dt>Heading</dt>
          <dd>{headingText(heading)}</dd>
          <dt>X</dt>
          <dd>{Math.round(x)}</dd>
          <dt>Z</dt>
          <dd>{Math.round(z)}</dd>
        </dl>
      </>,
      area,
    );
  }
  update(first);
  return { update };
}

function walletApp(area: HTMLElement, first: PhoneContext): AppInstance {
  function update({ money = 0, name }: PhoneContext) {
    render(
      <>
        <h2 class={styles.title}>WALLET</h2>
        <div class={styles.cash}>
          ${fmtWhole(money)}
          <small>{name || 'Account'}</small>
        </div>
      </>,
      area,
    );
  }
  update(first);
  return { update };
}
