export interface DeviceSlotEnv {
  /** Told with every inventory whether a phone is equipped. */
  setPhone(equipped: boolean): void;
}

/** What lies in the equipment slot for a device: a phone or a night-vision device. */
export interface DeviceSlot {
  readonly nvgHave: boolean;
  /** Item code of the night-vision device in lower case; empty without one. */
  readonly nvgCode: string;
  /** Worn raised: it can't be switched on. */
  readonly nvgOn: false;
  /** Takes the items of an `inv` message. */
  setNvgFromInv(items: unknown): void;
}

export function createDeviceSlot({ setPhone }: DeviceSlotEnv): DeviceSlot {
  let nvgCode = '';
  return {
    get nvgHave() {
      return nvgCode !== '';
    },
    get nvgCode() {
      return nvgCode;
    },
    nvgOn: false,
    setNvgFromInv(items) {
      const equipped = (Array.isArray(items) ? items : [])
        .filter((item) => item?.slot === 'device')
        .map(({ code }) => String(code).toLowerCase());
      nvgCode = equipped.find((code) => code.startsWith('nvg')) ?? '';
      setPhone(equipped.some((code) => code.startsWith('phone')));
    },
  };
}
