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

/** How long the answer to a new picture is waited for, ms. */
const PATIENCE = 15_000;
const WHEEL_STEP = 1.12;

export interface AvatarPickerEnv {
  photos(): readonly PhonePhoto[];
  tx(fields: Record<string, unknown>): boolean;
  say(text: string, bad?: boolean): void;
  redraw(): void;
  isBusy(): boolean;
  setBusy(busy: boolean): void;
}

export type AvatarPicker = ReturnType<typeof createAvatarPicker>;

/** A photo becomes the profile picture: chosen, moved and zoomed in a round frame. */
export function createAvatarPicker(env: AvatarPickerEnv) {
  let chosen = -1;
  let crop: Crop = CENTRED;
  let size: Size | null = null;
  let overdue: ReturnType<typeof setTimeout> | undefined;

  const photo = (): PhonePhoto | undefined => env.photos()[chosen];

  function choose(at: number) {
    chosen = at;
    crop = CENTRED;
    size = null;
    const shown = photo();
    if (shown) {
      sizeOf(shown.data).then((found) => {
        if (photo() !== shown) return;
        size = found;
        env.redraw();
      });
    }
    env.redraw();
  }

  function setCrop(next: Crop) {
    crop = next;
    env.redraw();
  }

  async function save() {
    const shown = photo();
    if (env.isBusy() || !shown) return;
    env.setBusy(true);
    const data = await cropped(shown.data, crop);
    if (!data || !env.tx({ a: 'avatarimg', data })) {
      env.setBusy(false);
      env.say(data ? 'Not connected to the server' : 'Photo failed', true);
      return;
    }
    clearTimeout(overdue);
    overdue = setTimeout(() => {
      if (!env.isBusy()) return;
      env.setBusy(false);
      env.say('The server did not answer. Your picture was not saved.', true);
    }, PATIENCE);
  }

  function drag(press: PointerEvent) {
    if (!size) return;
    const frame = press.currentTarget as HTMLElement;
    const scale = frame.getBoundingClientRect().width / AVD || 1;
    const [from, whole] = [crop, size];
    const stop = new AbortController();
    const { signal } = stop;
    press.preventDefault();
    addEventListener(
      'pointermove',
      ({ clientX, clientY }) =>
        setCrop(movedCrop(from, whole, (clientX - press.clientX) / scale, (clientY - press.clientY) / scale)),
      { signal },
    );
    for (const end of ['pointerup', 'pointercancel']) addEventListener(end, () => stop.abort(), { signal });
  }

  return {
    open() {
      chosen = -1;
      crop = CENTRED;
      size = null;
    },
    move(by: number) {
      choose(chosen < 0 ? 0 : Math.max(0, Math.min(env.photos().length - 1, chosen + by)));
    },
    save,
    /** `current`: the picture that is set; none: the first letter of the name. */
    view(name: string, current: string | undefined, goBack: () => void) {
      const photos = env.photos();
      chosen = Math.min(chosen, photos.length - 1);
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
              if (!size) return;
              event.preventDefault();
              event.stopPropagation();
              setCrop(
                zoomedCrop(crop, size, event.deltaY < 0 ? crop.zoom * WHEEL_STEP : crop.zoom / WHEEL_STEP),
              );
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
            <button type="button" class={styles.link} onClick={() => env.tx({ a: 'avatar', id: 0 })}>
              Remove picture
            </button>
          )}
          <h3>Your gallery</h3>
          <Gallery photos={photos} isFramed={(_, i) => i === chosen} onPick={choose} />
        </>
      );
    },
  };
}
