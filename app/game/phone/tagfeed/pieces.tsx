import type { ComponentChildren, TargetedKeyboardEvent } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { clamp } from '../../sim/math';
import { DigitInput } from '../../ui/digitField';
import type { PhonePhoto } from '../photoStore';
import styles from './tagfeed.module.css';

const PATHS = {
  heart: 'M12 20S3.5 15 3.5 9A4.6 4.6 0 0 1 12 6.5 4.6 4.6 0 0 1 20.5 9c0 6-8.5 11-8.5 11z',
  bubble: 'M4 5h16v11H10l-5 4v-4H4z',
  house: 'M4 11l8-7 8 7v9h-5v-6H9v6H4z',
  lens: 'M16 10.5a5.5 5.5 0 1 1-11 0 5.5 5.5 0 0 1 11 0M15 15l5 5',
  bell: 'M6 16V11a6 6 0 0 1 12 0v5l2 2H4zM10 20h4',
  plane: 'M3 11l18-7-6 17-4-7zM11 14l10-10',
  person: 'M16 8a4 4 0 1 1-8 0 4 4 0 0 1 8 0M4 20c1-5 4-6 8-6s7 1 8 6',
  plus: 'M12 5v14M5 12h14',
  pen: 'M5 5h7M5 5v14h14v-7M10 14l1-3 8-8 2 2-8 8z',
  squares: 'M8 8h12v12H8zM16 8V4H4v12h4',
  bin: 'M4 7h16M9 7V4h6v3M6 7l1 13h10l1-13',
  gear: 'M15 12a3 3 0 1 1-6 0 3 3 0 0 1 6 0M12 3v3M12 18v3M3 12h3M18 12h3M5.6 5.6l2.2 2.2M16.2 16.2l2.2 2.2M18.4 5.6l-2.2 2.2M7.8 16.2l-2.2 2.2',
  camera: 'M3 8h4l2-3h6l2 3h4v11H3zM16 13a4 4 0 1 1-8 0 4 4 0 0 1 8 0',
  lock: 'M6 11h12v9H6zM8 11V8a4 4 0 0 1 8 0v3',
  back: 'M15 5l-7 7 7 7',
  tag: 'M4 4h8l8 8-8 8-8-8zM8.5 8.5h.1',
  bag: 'M5 8h14l1 12H4zM9 8a3 3 0 0 1 6 0',
};

export type IconName = keyof typeof PATHS;

export const Icon = ({ name, filled }: { name: IconName; filled?: boolean }) => (
  <svg class={styles.icon} viewBox="0 0 24 24" data-filled={filled} aria-hidden="true">
    <path d={PATHS[name]} />
  </svg>
);

/** A seal with a jagged rim, like a sticker. */
const Verified = () => (
  <svg class={styles.verified} viewBox="0 0 24 24" role="img" aria-label="Verified">
    <title>Verified</title>
    <path d="M12 1l2.7 2.4 3.5-.9 1 3.5 3.5 1-.9 3.5L24 12l-2.4 2.7.9 3.5-3.5 1-1 3.5-3.5-.9L12 23l-2.7-2.4-3.5.9-1-3.5-3.5-1 .9-3.5L0 12l2.4-2.7-.9-3.5 3.5-1 1-3.5 3.5.9z" />
    <path d="M7 12l3.5 3.5L17 9" />
  </svg>
);

export const Name = ({ name, vf }: { name: string; vf: number }) => (
  <b class={styles.name}>
    <bdi>{name}</bdi>
    {vf > 0 && <Verified />}
  </b>
);

interface AvatarProps {
  name: string;
  /** Address of the picture; none: the first letter. */
  src: string | undefined;
  large?: boolean;
  title?: string;
  onClick?(): void;
  children?: ComponentChildren;
}

export function Avatar({ name, src, large, title, onClick, children }: AvatarProps) {
  const [broken, setBroken] = useState<string>();
  return (
    <button
      type="button"
      class={styles.avatar}
      data-large={large}
      title={title}
      disabled={!onClick}
      onClick={(event) => {
        event.stopPropagation();
        onClick?.();
      }}
    >
      {src && src !== broken && <img src={src} alt="" loading="lazy" onError={() => setBroken(src)} />}
      {!src && ([...name][0]?.toUpperCase() ?? '?')}
      {children}
    </button>
  );
}

export const PageBar = ({ title, onBack }: { title: ComponentChildren; onBack(): void }) => (
  <header class={styles.pageBar}>
    <button type="button" class={styles.round} title="Back" onClick={onBack}>
      <Icon name="back" />
    </button>
    <h2>{title}</h2>
  </header>
);

export const Toggle = ({
  on,
  onToggle,
  children,
}: {
  on: boolean;
  onToggle(): void;
  children: ComponentChildren;
}) => (
  <button type="button" class={styles.switch} aria-pressed={on} onClick={onToggle}>
    <span>{children}</span>
    <i />
  </button>
);

/** One muted text in the middle; a second line stands below. */
export const Empty = ({ children }: { children: ComponentChildren }) => (
  <p class={styles.empty}>{children}</p>
);

export const NoPhotos = () => (
  <Empty>
    No photos yet.
    <br />
    Take some with the Camera app.
  </Empty>
);

interface ComposeProps {
  placeholder: string;
  maxLength: number;
  value: string;
  onInput(text: string): void;
  onSend(): void;
}

export const Compose = ({ placeholder, maxLength, value, onInput, onSend }: ComposeProps) => (
  <div class={styles.compose}>
    <TextField {...{ placeholder, maxLength, value, onInput }} onEnter={onSend} />
    <button
      type="button"
      class={styles.round}
      title="Send"
      data-ready={value.trim() !== ''}
      // The field keeps the focus, as after Enter.
      onMouseDown={(event) => event.preventDefault()}
      onClick={onSend}
    >
      <Icon name="plane" />
    </button>
  </div>
);

interface TextFieldProps {
  placeholder: string;
  maxLength?: number;
  value: string;
  title?: string;
  /** Takes digits alone, so many. */
  digits?: number;
  onInput(text: string): void;
  /** Enter; the field keeps the focus unless this takes it. */
  onEnter?(field: HTMLInputElement): void;
}

export function TextField({ digits, onInput, onEnter, ...rest }: TextFieldProps) {
  const attributes = {
    ...rest,
    class: styles.field,
    dir: 'auto' as const,
    'aria-label': rest.placeholder,
    autocomplete: 'off',
    spellcheck: false,
    onKeyDown(event: TargetedKeyboardEvent<HTMLInputElement>) {
      if (!event.repeat && /^(Numpad)?Enter$/.test(event.code)) onEnter?.(event.currentTarget);
    },
  };
  if (digits) return <DigitInput {...attributes} most={digits} onInput={onInput} />;
  return <input {...attributes} onInput={(event) => onInput(event.currentTarget.value)} />;
}

/** A picture of a post. Where it can't be loaded its place stays dark. */
export const Shot = ({ src, onClick }: { src: string; onClick?(): void }) => (
  <img
    key={src}
    src={src}
    alt=""
    loading="lazy"
    decoding="async"
    onClick={onClick}
    onError={({ currentTarget }) => {
      currentTarget.style.opacity = '0';
    }}
  />
);

/** The slide shown of each post with several pictures. */
const slides = new Map<number, number>();

interface CarouselProps {
  id: number;
  count: number;
  srcOf(picture: number): string;
  onOpen(): void;
}

/** The pictures of a post: swiped, or turned by the arrows. */
export function Carousel({ id, count, srcOf, onOpen }: CarouselProps) {
  const strip = useRef<HTMLDivElement>(null);
  const [shown, setShown] = useState(slides.get(id) ?? 0);
  useLayoutEffect(() => {
    if (shown > 0) strip.current!.scrollLeft = shown * strip.current!.clientWidth;
  }, []);
  /** The slide that comes into view by now: a quick second press goes on from there. */
  const coming = useRef<number | null>(null);
  function turn(by: number) {
    const next = clamp((coming.current ?? shown) + by, 0, count - 1);
    coming.current = next;
    strip.current!.scrollTo({ left: next * strip.current!.clientWidth, behavior: 'smooth' });
  }
  const pictures = Array.from({ length: count }, (_, i) => <Shot key={i} src={srcOf(i)} onClick={onOpen} />);
  if (count === 1) return <div class={styles.picture}>{pictures}</div>;
  return (
    <>
      <div class={styles.picture}>
        <div
          class={styles.strip}
          ref={strip}
          onScroll={({ currentTarget: { scrollLeft, clientWidth } }) => {
            const next = Math.round(scrollLeft / Math.max(1, clientWidth));
            slides.set(id, next);
            setShown(next);
          }}
          onScrollEnd={() => {
            coming.current = null;
          }}
        >
          {pictures}
        </div>
        <span class={styles.chip}>
          {shown + 1}/{count}
        </span>
        <button type="button" class={styles.round} title="Previous" onClick={() => turn(-1)}>
          <Icon name="back" />
        </button>
        <button type="button" class={styles.round} title="Next" onClick={() => turn(1)}>
          <Icon name="back" />
        </button>
      </div>
      <div class={styles.dots}>
        {pictures.map((_, i) => (
          <i key={i} data-on={i === shown} />
        ))}
      </div>
    </>
  );
}

interface GalleryProps {
  photos: readonly PhonePhoto[];
  isFramed(photo: PhonePhoto): boolean;
  /** Place in the order of choice, from 1; 0: none. */
  placeOf?(photo: PhonePhoto): number;
  onPick(photo: PhonePhoto): void;
}

export const Gallery = ({ photos, isFramed, placeOf, onPick }: GalleryProps) => (
  <div class={styles.thumbs}>
    {photos.map((photo) => {
      const place = placeOf?.(photo) ?? 0;
      return (
        <button
          type="button"
          key={photo.id}
          data-framed={isFramed(photo)}
          aria-pressed={placeOf ? place > 0 : isFramed(photo)}
          onClick={() => onPick(photo)}
        >
          <img src={photo.data} alt="" />
          {place > 0 && <em>{place}</em>}
        </button>
      );
    })}
  </div>
);
