import type { ComponentChildren } from 'preact';
import { CAP_WORN } from '../paint/itemDefs';
import { CAPS, MARKERS, PALETTE, ROLLERS, STOCK } from '../paint/paintGear';
import { clamp } from '../sim/math';
import { onPanel } from '../ui/colors';
import { type Gear, hexOf } from './gear';
import type { CanSlot, CapEntry, MarkerEntry, RollerEntry, StickerEntry } from './gearItems';
import styles from './hud.module.css';
import { CanArt, HandArt, MarkerArt, NozzleArt, RollerArt, StickerArt } from './hudArt';

const EMPTY_COLOR = '#566175';
const EMPTY_ART = '#8a96a8';

/** Picture of an item by its code, tinted where a tint is given. */
export type Icon = (code: string, tint?: string) => string | undefined;

interface CardProps {
  art: ComponentChildren;
  label?: ComponentChildren;
  name: string;
  children?: ComponentChildren;
}

function Card({ art, label, name, children }: CardProps) {
  return (
    <div class={styles.card}>
      <div class={styles.art}>{art}</div>
      <div class={styles.facts}>
        <div class={styles.label}>In hand{label}</div>
        <div class={styles.name}>
          <bdi>{name}</bdi>
        </div>
        {children}
      </div>
    </div>
  );
}

interface LevelProps {
  ml: number;
  full: number;
  /** Decimals shown. */
  digits?: number;
}

function Level({ ml, full, digits = 0 }: LevelProps) {
  const share = shareOf(ml, full);
  const state = ml <= 0 ? 'empty' : share < 0.2 ? 'low' : 'normal';
  const amount = digits > 0 ? String(Math.round(ml * 10 ** digits) / 10 ** digits) : Math.floor(ml);
  return (
    <div class={styles.level} data-state={state}>
      <div class={styles.bar}>
        <b style={{ width: `${(share * 100).toFixed(1)}%` }} />
      </div>
      <span>
        {state === 'empty' ? 'EMPTY' : amount}
        {state !== 'empty' && <small>{` / ${full} ml`}</small>}
      </span>
    </div>
  );
}

export function CanCard({ gear, icon, slot }: { gear: Gear; icon: Icon; slot: CanSlot }) {
  const full = PALETTE[slot.pi]?.can.volumeMl ?? 400;
  return (
    <Card art={<CanPicture slot={slot} icon={icon} />} name={PALETTE[slot.pi]?.name ?? ''}>
      <Level ml={slot.ml} full={full} />
      <div class={styles.caps}>
        <div class={styles.capButtons}>
          {gear.state.caps.map((cap, i) => (
            <CapButton
              key={cap.ci}
              cap={cap}
              icon={icon}
              isSelected={i === gear.state.capSel}
              onPress={() => gear.selectCap(i)}
            />
          ))}
        </div>
        <CapText cap={gear.state.caps[gear.state.capSel]} />
      </div>
    </Card>
  );
}

export function HandCard({ gear: { state }, inventoryKey }: { gear: Gear; inventoryKey: string }) {
  let text = ['No spray can available.'];
  if (state.online)
    text = ['Drag a spray can onto your Spray Rack', `in the inventory (${inventoryKey}) to equip it.`];
  if (state.holstered && state.cans.length > 0)
    text = ['Hand empty.', "Press Tab (or the can's key) to draw it again."];
  return (
    <Card art={<HandArt />} name="Bare hands">
      <Lines text={text} />
    </Card>
  );
}

export function RollerCard({
  gear: { state },
  icon,
  roller,
  inventoryKey,
}: {
  gear: Gear;
  icon: Icon;
  roller: RollerEntry;
  inventoryKey: string;
}) {
  const { key, name } = ROLLERS[roller.ri] ?? { key: '', name: '' };
  const { barLen, barExt } = state;
  const withBar = barLen > 0 ? icon(`${key}+bar${Math.round((4 * barExt) / barLen)}`) : undefined;
  const picture = withBar ?? icon(key);
  const text = isEmpty(roller)
    ? ['Load paint: use a paint bucket', `from your inventory (${inventoryKey}).`]
    : [`${secondsLeft(roller)} s of rolling left · ${roller.widthCm} cm wide`];
  if (barLen > 0) text.push(`Telescope bar: ${barExt.toFixed(2)} / ${barLen} m`);
  const art = picture ? (
    <img src={picture} alt="" />
  ) : (
    <RollerArt color={isEmpty(roller) ? EMPTY_ART : hexOf(roller.rgb)} />
  );
  return (
    <Card art={art} name={name}>
      <Level ml={roller.ml} full={roller.capacity} />
      <Lines text={text} />
    </Card>
  );
}

export function MarkerCard({
  gear: { state },
  icon,
  marker,
  inventoryKey,
}: {
  gear: Gear;
  icon: Icon;
  marker: MarkerEntry;
  inventoryKey: string;
}) {
  const { key, name } = MARKERS[marker.mi] ?? { key: '', name: '' };
  const ink = isEmpty(marker) ? undefined : hexOf(marker.rgb);
  const picture = icon(key, ink);
  const text = isEmpty(marker)
    ? ['Fill it with ink: use a bottle of', `Liquid Ink from your inventory (${inventoryKey}).`]
    : [`${secondsLeft(marker)} s of ink left · ${Math.round(marker.widthCm * 100) / 10} mm tip`];
  const numbers = state.markers.length > 1 && (
    <>
      {' · '}
      {state.markers.map((other, i) => (
        <i key={other.id} data-on={other === marker} style={{ borderColor: inkColor(other) }}>
          {i + 1}
        </i>
      ))}
    </>
  );
  return (
    <Card
      art={picture ? <img src={picture} alt="" /> : <MarkerArt color={ink ?? EMPTY_ART} />}
      label={numbers}
      name={name}
    >
      <Level ml={marker.ml} full={marker.capacity} digits={1} />
      <Lines text={text} />
    </Card>
  );
}

interface StickerCardProps {
  gear: Gear;
  icon: Icon;
  sticker: StickerEntry;
  picture: string | undefined;
  rotation: number;
}

export function StickerCard({ gear: { state }, icon, sticker, picture, rotation }: StickerCardProps) {
  const shown = picture ?? icon(sticker.code);
  const place = state.stickers.length > 1 ? ` · ${state.stSel + 1}/${state.stickers.length}` : '';
  return (
    <Card
      art={<div class={styles.sticker}>{shown ? <img src={shown} alt="" /> : <StickerArt />}</div>}
      label={place}
      name={sticker.label || 'Sticker'}
    >
      <Lines text={[`${sticker.qty} left · rotation ${rotation}°`]} />
    </Card>
  );
}

/** The ten places of the Spray Rack. */
export function Rack({ gear, icon }: { gear: Gear; icon: Icon }) {
  const { cans, online, sel, holstered } = gear.state;
  return (
    <div class={styles.rack}>
      {Array.from({ length: online ? 10 : cans.length }, (_, key) => {
        const i = cans.findIndex((slot) => slot.key === key);
        const digit = <span class={styles.digit}>{(key + 1) % 10}</span>;
        if (i < 0) {
          return (
            <div key={key} class={styles.place}>
              {digit}
            </div>
          );
        }
        const slot = cans[i];
        const stack = slot.qty > 1 ? `×${slot.qty}` : '';
        const title = [PALETTE[slot.pi]?.name, `${Math.floor(slot.ml)} ml`, stack]
          .filter(Boolean)
          .join(' · ');
        return (
          <button
            key={key}
            type="button"
            class={styles.place}
            data-on={i === sel && !holstered}
            data-empty={slot.ml <= 0}
            title={title}
            onPointerDown={() => gear.pickSlot(i)}
          >
            {digit}
            <CanPicture slot={slot} icon={icon} />
            {stack && <span class={styles.stack}>{stack}</span>}
          </button>
        );
      })}
    </div>
  );
}

function CanPicture({ slot, icon }: { slot: CanSlot; icon: Icon }) {
  const { key, rgb, can } = PALETTE[slot.pi] ?? { key: '', rgb: [128, 128, 128] };
  const [color, share, picture] = [onPanel(hexOf(rgb)), shareOf(slot.ml, can?.volumeMl ?? 400), icon(key)];
  if (!picture) return <CanArt color={color} share={share} />;
  return (
    <>
      <img src={picture} alt="" />
      <span class={styles.strip}>
        <b style={{ height: `${Math.round(share * 100)}%`, background: color }} />
      </span>
    </>
  );
}

interface CapButtonProps {
  cap: CapEntry;
  icon: Icon;
  isSelected: boolean;
  onPress(): void;
}

function CapButton({ cap, icon, isSelected, onPress }: CapButtonProps) {
  const { key, name, size } = CAPS[cap.ci] ?? STOCK;
  const { share, state, percent } = lifeOf(cap);
  const picture = icon(key);
  return (
    <button
      type="button"
      class={styles.cap}
      data-on={isSelected}
      title={`${name} · ${state === 'clogged' ? 'Clogged' : percent}`}
      onPointerDown={onPress}
    >
      {picture ? <img src={picture} alt="" /> : <NozzleArt size={size} />}
      <b class={styles.life} data-state={state} style={{ width: `${share * 100}%` }} />
    </button>
  );
}

function CapText({ cap }: { cap: CapEntry | undefined }) {
  const { name, size } = (cap && CAPS[cap.ci]) ?? STOCK;
  const { state, percent } = lifeOf(cap);
  const texts = { clogged: ' · clogged', worn: ` · worn ${percent}`, good: ` · ${percent}` };
  return (
    <div
      class={styles.capText}
      title={state === 'clogged' ? 'Cap clogged – sell it at the trader' : undefined}
    >
      {name.replace(/ cap$/i, '')}
      <small>
        {size} mm{cap && <span data-state={state}>{texts[state]}</span>}
      </small>
    </div>
  );
}

/** Caps of the default gear carry no life and count as new. */
function lifeOf(cap: CapEntry | undefined) {
  const share = cap?.ml === undefined ? 1 : clamp(cap.ml / cap.max, 0, 1);
  const state: 'clogged' | 'worn' | 'good' = share <= 0 ? 'clogged' : share <= CAP_WORN ? 'worn' : 'good';
  return { share, state, percent: `${Math.ceil(share * 100)} %` };
}

function Lines({ text }: { text: string[] }) {
  return (
    <div class={styles.lines}>
      {text.map((line) => (
        <div key={line}>{line}</div>
      ))}
    </div>
  );
}

const isEmpty = ({ ml }: { ml: number }) => ml <= 0;
const shareOf = (ml: number, full: number) => clamp(ml / (full || 1), 0, 1);
const secondsLeft = ({ ml, capacity, seconds }: RollerEntry | MarkerEntry) =>
  Math.floor(ml / (capacity / Math.max(1, seconds)));

export const inkColor = (load: { ml: number; rgb: readonly number[] }) =>
  isEmpty(load) ? EMPTY_COLOR : hexOf(load.rgb);
