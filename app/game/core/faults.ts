/** Told faults that are remembered; beyond that an old one may be told again. */
const MEMORY = 200;

/** Tells a fault in the console, each kind once: a step that fails fails in every frame. */
export type TellFault = (where: string, error: unknown) => void;

export function createFaults(): TellFault {
  const told = new Set<string>();
  return (where, error) => {
    const kind = `${where}: ${error instanceof Error ? error.message : String(error)}`;
    if (told.has(kind)) return;
    if (told.size >= MEMORY) told.clear();
    told.add(kind);
    console.error(`${where} failed:`, error);
  };
}
