/*
 * Lets the player pick a gallery photo, place it in a frame and send the cut-out as profile
 * picture. The choice, its crop and its measured size live in the closure of `createAvatarPicker`,
 * so changes to them call `env.redraw` to become visible. Dragging, wheel and slider all go
 * through `setCrop`; `save` cuts the picture and sends it through `ask`. The busy flag belongs to
 * the environment: it is set before a request and taken back here only when that request fails.
 */
import { clamp } from '../../sim/math';
import { notchesOf } from '../../ui/wheel';
import type { PhonePhoto } from '../photoStore';
import {
  AVD,
  CENTRED,
  type Crop,
  cropped,
  movedCrop,
  previewPlace,
  type Size,
  sizeOf,
  ZOOM_MAX,
  zoomedCrop,
} from './pictures';
import { Gallery, NoPhotos, PageBar } from './pieces';
import styles from './tagfeed.module.css';

/**
 * Zoom factor for one notch. The exponent is negated, so a count of -2 enlarges by 1.12², about
 * 1.25.
 */
const WHEEL_STEP = 1.12;

export interface AvatarPickerEnv {
  photos(): readonly PhonePhoto[];
  /**
   * False means that nothing was sent; `ask` then frees the busy flag and reports it.
   */
  tx(fields: Record<string, unknown>): boolean;
  say(text: string, bad?: boolean): void;
  redraw(): void;
  isBusy(): boolean;
  setBusy(busy: boolean): void;
}

export type AvatarPicker = ReturnType<typeof createAvatarPicker>;

/** A photo becomes the profile picture: chosen, moved and zoomed in a round frame. */
export function createAvatarPicker(env: AvatarPickerEnv) {
  /** Id of a photo: new ones come in front of it. */
  let chosen = '';
  let crop: Crop = CENTRED;
  // Null until the chosen photo has been measured. Dragging and the wheel do nothing before that.
  let size: Size | null = null;

  // Looked up anew each time, since an index would shift with new photos. It's -1 when nothing is
  // chosen or the photo has gone, and `photo` is then undefined.
  const place = () => env.photos().findIndex(({ id }) => id === chosen);
  const photo = (): PhonePhoto | undefined => env.photos()[place()];

  function choose({ id, data }: PhonePhoto) {
    chosen = id;
    crop = CENTRED;
    size = null;
    sizeOf(data).then((found) => {
      // Measuring takes time. If A is chosen and then B, A's late size must not be used to place
      // B.
      if (chosen !== id) return;
      size = found;
      env.redraw();
    });
    env.redraw();
  }

  function setCrop(next: Crop) {
    crop = next;
    env.redraw();
  }

  async function save() {
    const shown = photo();
    if (env.isBusy() || !shown) return;
    // Set before the wait for the cut-out, so a second press meanwhile ends at the check above.
    env.setBusy(true);
    const data = await cropped(shown.data, crop);
    if (data) ask({ a: 'avatarimg', data });
    else fail('Photo failed');
  }

  function remove() {
    if (env.isBusy()) return;
    env.setBusy(true);
    ask({ a: 'avatar', id: 0 });
  }

  // Once a request is out the busy flag stays set: its end is decided by the answer, not here.
  function ask(fields: Record<string, unknown>) {
    if (!env.tx(fields)) fail('Not connected to the server');
  }

  function fail(text: string) {
    env.setBusy(false);
    env.say(text, true);
  }

  function drag(press: PointerEvent) {
    if (!size) return;
    const frame = press.currentTarget as HTMLElement;
    // Screen pixels per unit of the crop's frame. Drawn at twice AVD, a drag of 30 pixels counts
    // as 15. A width of 0 falls back to 1, as the moves are divided by it.
    const scale = frame.getBoundingClientRect().width / AVD || 1;
    // Every move is reckoned from the crop at the press, not from the last move, so steps don't
    // add up errors.
    const [from, whole] = [crop, size];
    const stop = new AbortController();
    const { signal } = stop;
    press.preventDefault();
    // Listens on the window, so the drag goes on when the pointer leaves the frame.
    addEventListener(
      'pointermove',
      ({ clientX, clientY }) =>
        setCrop(movedCrop(from, whole, (clientX - press.clientX) / scale, (clientY - press.clientY) / scale)),
      { signal },
    );
    // All three listeners share the signal: one abort ends the drag and removes them together.
    for (const end of ['pointerup', 'pointercancel']) addEventListener(end, () => stop.abort(), { signal });
  }

  return {
    open() {
      chosen = '';
      crop = CENTRED;
      size = null;
    },
    move(by: number) {
      const photos = env.photos();
      const at = place();
      // With nothing chosen, either direction starts at the first photo. Otherwise it stops at the
      // ends: from the last of three, +1 stays there.
      choose(photos[at < 0 ? 0 : clamp(at + by, 0, photos.length - 1)]);
    },
    save,
    /** `current`: the picture that is set; none: the first letter of the name. */
    view(name: string, current: string | undefined, goBack: () => void) {
      const photos = env.photos();
      const shown = photo();
      const busy = env.isBusy();
      if (photos.length === 0) {
        return (
          <>
            <PageBar title="Profile picture" onBack={goBack} />
            <NoPhotos />
          </>
        );
      }
      return (
        <>
          <PageBar title="Profile picture" onBack={goBack} />
          <div
            class={styles.preview}
            onPointerDown={drag}
            onWheel={(event) => {
              // Until the size is known the wheel keeps its usual effect; afterwards it zooms and
              // no longer scrolls the page.
              if (!size) return;
              event.preventDefault();
              event.stopPropagation();
              setCrop(zoomedCrop(crop, size, crop.zoom * WHEEL_STEP ** -notchesOf(event)));
            }}
          >
            {shown ? (
              <img
                src={shown.data}
                alt=""
                draggable={false}
                data-placed={size !== null}
                style={size ? previewPlace(crop, size) : {}}
              />
            ) : current ? (
              <img src={current} alt="" />
            ) : (
              ([...name][0]?.toUpperCase() ?? '?')
            )}
          </div>
          {shown && (
            <>
              <label class={styles.zoom}>
                −
                <input
                  type="range"
                  min={100}
                  max={ZOOM_MAX * 100}
                  value={Math.round(crop.zoom * 100)}
                  onInput={(event) =>
                    setCrop(zoomedCrop(crop, size, event.currentTarget.valueAsNumber / 100))
                  }
                  onChange={(event) => event.currentTarget.blur()}
                />
                +
              </label>
              <p class={styles.muted}>
                Drag to move · scroll or slide to zoom ·{' '}
                <button type="button" class={styles.link} onClick={() => setCrop(CENTRED)}>
                  Reset
                </button>
              </p>
            </>
          )}
          <button type="button" class={styles.main} disabled={!shown || busy} onClick={save}>
            {busy ? 'Saving…' : shown ? 'Use as profile picture' : 'Pick a photo below'}
          </button>
          {current && (
            <button type="button" class={styles.link} onClick={remove}>
              Remove picture
            </button>
          )}
          <h3>Your gallery</h3>
          <Gallery photos={photos} isFramed={({ id }) => id === chosen} onPick={choose} />
        </>
      );
    },
  };
}
