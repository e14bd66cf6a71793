/** The flashlight of the phone in the equipment. */
export interface PocketLight {
  readonly isEquipped: boolean;
  readonly isLight: boolean;
  /** Without a phone it stays off. */
  toggleLight(): void;
  setEquipped(equipped: boolean): void;
}

export function createPocketLight(): PocketLight {
  let isEquipped = false;
  let isLight = false;
  return {
    get isEquipped() {
      return isEquipped;
    },
    get isLight() {
      return isLight;
    },
    toggleLight() {
      isLight = isEquipped && !isLight;
    },
    setEquipped(equipped) {
      isEquipped = equipped;
      isLight &&= equipped;
    },
  };
}
