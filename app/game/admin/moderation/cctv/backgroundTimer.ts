/** Calls back at a steady rate, also while the window is hidden; returns what ends it. */
export function startTimer(ms: number, tick: () => void): () => void {
  let plain: ReturnType<typeof setInterval> | undefined;
  // The browser slows a page's own timers down while nobody sees it, those of a worker not.
  const usePlain = () => {
    plain ??= setInterval(tick, ms);
  };
  let worker: Worker | undefined;
  const address = URL.createObjectURL(new Blob([`setInterval(() => postMessage(0), ${ms})`]));
  try {
    worker = new Worker(address);
    worker.onmessage = tick;
    worker.onerror = usePlain;
  } catch {
    usePlain();
  }
  return () => {
    worker?.terminate();
    clearInterval(plain);
    URL.revokeObjectURL(address);
  };
}
