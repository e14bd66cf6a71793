import { Button, Field, Select } from '../../../ui/controls';
import { uiConfirm } from '../../dialog';
import { createOnce } from '../../once';
import styles from '../panel/modPanel.module.css';
import { NumberField } from '../panel/numberField';
import { type PanelDesk, type PanelTab, shortNumber, typedNumber } from '../panel/panelTab';
import { type CctvCamera, iframeOf, limit, linkOf, MAX_NAME, myPose } from './cameras';
import type { Cctv } from './cctvClient';
import own from './cctvTab.module.css';

const NUMBERS = [
  { key: 'yaw', label: 'Direction (°, 0 = +Z)', step: 1 },
  { key: 'pitch', label: 'Tilt (°, - = down)', step: 1 },
  { key: 'fov', label: 'Field of view (°)', step: 1 },
  { key: 'sweep', label: 'Sweep width (°, 0 = fixed)', step: 5 },
  { key: 'speed', label: 'Sweep speed (°/s)', step: 1 },
] as const;

type NumberKey = (typeof NUMBERS)[number]['key'];

export interface CctvTabEnv {
  cctv: Cctv;
  /** What the monitor shows. */
  canvas: HTMLCanvasElement;
  camera: Parameters<typeof myPose>[0];
  serverHttp(): string;
}

/** The page of the city's cameras. */
export function createCctvTab(desk: PanelDesk, { cctv, canvas, camera, serverHttp }: CctvTabEnv): PanelTab {
  /** Texts of the fields in use; the camera has what they mean. */
  const typed = new Map<NumberKey, string>();
  const isFirst = createOnce();
  canvas.className = own.picture;

  function edit(shot: CctvCamera, change: Partial<CctvCamera>) {
    cctv.edit(shot.id, change);
    desk.redraw();
  }

  function editNumber(shot: CctvCamera, key: NumberKey, text: string) {
    typed.set(key, text);
    const value = text.trim() === '' ? 0 : typedNumber(text);
    if (value !== undefined) edit(shot, { [key]: limit({ ...shot, [key]: value })[key] });
  }

  function save(shot: CctvCamera) {
    const { id, name, yaw, pitch, fov, sweep, speed, pub } = limit(shot);
    typed.clear();
    cctv.ask('set', { id, name, yaw, pitch, fov, sweep, speed, pub });
  }

  async function ask(question: string, title: string, action: string, id: number) {
    if (await uiConfirm(question, { title, cancelText: 'Cancel', danger: true })) cctv.ask(action, { id });
  }

  async function copy(text: string, done: string) {
    try {
      await navigator.clipboard.writeText(text);
      desk.note(done);
    } catch {
      desk.note('Copy failed', false);
    }
  }

  function status(): string {
    if (cctv.failed) return 'Render error - see console';
    if (!cctv.selected) return 'No camera';
    return cctv.want
      ? 'Live on the website: a viewer is watching, frames are being sent'
      : 'Monitor live. Nobody watching on the website (no upload)';
  }

  function form(shot: CctvCamera) {
    return (
      // When others delete the camera, the rest of a name that is being written must not go into the next one's.
      <section key={shot.id} class={styles.group}>
        <label class={own.wide}>
          Name
          <Field
            maxLength={MAX_NAME}
            value={shot.name}
            onInput={(event) => edit(shot, { name: event.currentTarget.value })}
          />
        </label>
        <div class={own.fields}>
          {NUMBERS.map(({ key, label, step }) => (
            <label key={key}>
              {label}
              <NumberField
                step={step}
                value={typed.get(key) ?? shortNumber(shot[key])}
                onText={(text) => editNumber(shot, key, text)}
                onEnter={() => save(shot)}
              />
            </label>
          ))}
        </div>
        <label class={styles.check}>
          <input
            type="checkbox"
            checked={shot.pub === 1}
            onChange={(event) => edit(shot, { pub: event.currentTarget.checked ? 1 : 0 })}
          />
          Public on website
        </label>
        <div class={styles.line}>
          <Button kind="main" onClick={() => save(shot)}>
            Save
          </Button>
          <Button
            onClick={() => {
              const pose = myPose(camera);
              for (const { key } of NUMBERS) if (key in pose) typed.delete(key);
              // Who saves the rest before the answer has come doesn't turn it back.
              edit(shot, pose);
              cctv.ask('set', { id: shot.id, ...pose });
            }}
          >
            Move camera to my view
          </Button>
        </div>
      </section>
    );
  }

  function links(shot: CctvCamera) {
    const base = serverHttp();
    const image = linkOf(base, shot, 'jpg');
    return (
      <section class={styles.group}>
        <h3>Website links</h3>
        <Field
          readOnly
          aria-label="Image URL"
          value={image}
          onFocus={(event) => event.currentTarget.select()}
        />
        {shot.pub === 0 && (
          <p class={styles.hint}>Not public yet: tick "Public on website" and save, then the links work.</p>
        )}
        <div class={styles.line}>
          <Button onClick={() => copy(image, 'Image URL copied')}>Copy image URL (.jpg)</Button>
          <Button onClick={() => copy(linkOf(base, shot, 'mjpg'), 'Stream URL copied')}>
            Copy stream URL (.mjpg)
          </Button>
          <Button onClick={() => copy(iframeOf(base, shot), 'iframe copied')}>Copy iframe</Button>
          <Button
            kind="danger"
            onClick={() => ask('Old links stop working. Continue?', 'New key', 'key', shot.id)}
          >
            New key
          </Button>
        </div>
      </section>
    );
  }

  return {
    show: () => cctv.show(true),
    hide: () => cctv.show(false),
    hears: {
      cctv(message) {
        const before = cctv.selected?.id;
        cctv.onMsg(message);
        if (cctv.selected?.id !== before) typed.clear();
      },
    },
    draw() {
      const shot = cctv.selected;
      return (
        <>
          <p class={styles.hint}>
            Cameras are placed where you stand and look. The monitor shows exactly what the website shows.
            Cameras with "Sweep" turn on their own. The website only gets frames while the Monitor tab is open
            here.
          </p>
          <div class={styles.line}>
            <Select
              class={own.cameras}
              label="Camera"
              options={cctv.cameras.map(({ id, name, pub }) => [
                String(id),
                `#${id}  ${name}${pub ? '  (website)' : ''}`,
              ])}
              disabled={!shot}
              value={String(shot?.id ?? '')}
              onChange={(id) => {
                typed.clear();
                cctv.choose(Number(id));
                desk.redraw();
              }}
            />
            <Button
              onClick={() => {
                const name = `Camera ${cctv.cameras.length + 1}`;
                if (isFirst('add')) cctv.ask('add', { name, ...myPose(camera) });
              }}
            >
              + Camera here
            </Button>
            {shot && (
              <Button
                kind="danger"
                onClick={() => ask(`Delete camera "${shot.name}"?`, 'Delete camera', 'del', shot.id)}
              >
                Delete
              </Button>
            )}
          </div>
          {shot && <div class={own.monitor} ref={(element) => element?.append(canvas)} />}
          <p class={styles.value} data-live={cctv.want && !cctv.failed}>
            {status()}
          </p>
          {shot && form(shot)}
          {shot && links(shot)}
        </>
      );
    },
  };
}
