import { clamp } from '../../sim/math';
import type { PhonePhoto } from '../photoStore';
import { placeOf } from '../placeOf';
import { MAX_IMGS } from './pictures';
import { Gallery, NoPhotos, PageBar, TextField } from './pieces';
import styles from './tagfeed.module.css';
import type { SaleFormUi } from './trade/saleForm';
import { createUploads } from './uploads';

export interface NewPostEnv {
  photos(): readonly PhonePhoto[];
  tx(fields: Record<string, unknown>): boolean;
  /** Something about the choice, which is in view. */
  say(text: string, bad?: boolean): void;
  /** What came of the upload, wherever the player is by then. */
  tell(text: string, bad?: boolean): void;
  redraw(): void;
  isBusy(): boolean;
  setBusy(busy: boolean): void;
  /** What is sold with the post. */
  sale: SaleFormUi;
}

export type NewPost = ReturnType<typeof createNewPost>;

/** Photos and words become a post. */
export function createNewPost(env: NewPostEnv) {
  const { sale } = env;
  /** Photos in the order in which they were chosen; none: the one in the frame. */
  let picks: readonly string[] = [];
  /** The photo in the frame; empty: the newest. */
  let pick = '';
  let caption = '';
  const uploads = createUploads({
    tx: env.tx,
    failed(text) {
      env.setBusy(false);
      env.tell(text, true);
    },
  });

  const place = () => placeOf(env.photos(), pick);

  function choose({ id }: PhonePhoto) {
    if (picks.includes(id)) picks = picks.filter((other) => other !== id);
    else if (picks.length >= MAX_IMGS) return env.say(`Up to ${MAX_IMGS} photos`, true);
    else picks = [...picks, id];
    pick = id;
    env.redraw();
  }

  function share() {
    const photos = env.photos();
    const chosen = picks.flatMap((id) => photos.find((photo) => photo.id === id) ?? []);
    const shown = chosen.length > 0 ? chosen : photos.slice(place(), place() + 1);
    if (shown.length === 0 || env.isBusy()) return;
    const offer = sale.payload();
    if (offer && 'err' in offer) return env.say(offer.err, true);
    env.setBusy(true);
    uploads.share(shown, () => caption, offer?.spec);
  }

  return {
    /** The newest photo stands in the frame. */
    open() {
      pick = '';
    },
    share,
    move(by: number) {
      const photos = env.photos();
      pick = photos[clamp(place() + by, 0, photos.length - 1)].id;
      env.redraw();
    },
    onImgOk: uploads.onImgOk,
    /** Without a post: the choice stays for another try. */
    ended() {
      uploads.end();
      env.setBusy(false);
    },
    posted() {
      uploads.end();
      picks = [];
      caption = '';
      sale.reset();
    },
    view(goBack: () => void) {
      const photos = env.photos();
      const busy = env.isBusy();
      // Photos may have been deleted since.
      picks = picks.filter((id) => photos.some((photo) => photo.id === id));
      const shown = photos[place()];
      pick = shown?.id ?? '';
      const bar = <PageBar title="New post" onBack={goBack} />;
      if (photos.length === 0) {
        return (
          <>
            {bar}
            <NoPhotos />
          </>
        );
      }
      return (
        <>
          {bar}
          <div class={styles.draft}>
            <img src={shown.data} alt="" />
            {picks.length > 1 && <span class={styles.chip}>{picks.length} photos</span>}
          </div>
          <TextField
            placeholder="Write a caption…"
            maxLength={140}
            value={caption}
            onInput={(text) => {
              caption = text;
              env.redraw();
            }}
            onEnter={(field) => {
              field.blur();
              share();
            }}
          />
          {sale.view()}
          <button type="button" class={styles.main} disabled={busy} onClick={share}>
            {busy ? 'Posting…' : picks.length > 1 ? `Share ${picks.length} photos` : 'Share'}
          </button>
          <h3>Pick photos (up to {MAX_IMGS})</h3>
          <Gallery
            photos={photos}
            isFramed={(photo) => (picks.length > 0 ? picks.includes(photo.id) : photo === shown)}
            placeOf={({ id }) => picks.indexOf(id) + 1}
            onPick={choose}
          />
        </>
      );
    },
  };
}
