import { isRecord } from '../reading';

export interface PhonePhoto {
  /** 1 to 24 digits and lower-case letters. */
  id: string;
  /** JPEG as a data URL. */
  data: string;
  /** Taken upright or across. */
  land: boolean;
  /** ms since 1970 */
  t: number;
}

export const MAX_PHOTOS = 12;

const KEY = 'muralyx.photos';
const TABLE = 'photos';

/** Where the list lies between two starts of the game. */
export interface PhotoDisk {
  read(): Promise<unknown>;
  write(photos: readonly PhonePhoto[]): Promise<void>;
}

export interface PhotoStore {
  /** Newest first. */
  readonly photos: readonly PhonePhoto[];
  /** False: it could not be written, and nothing has changed. */
  add(photo: PhonePhoto): Promise<boolean>;
  remove(id: string): void;
}

export const isJpeg = (data: unknown): data is string =>
  typeof data === 'string' && /^data:image\/jpeg;base64,[A-Za-z0-9+/=]+$/.test(data);

/** The records of a stored list that can be shown. */
export function readPhotos(stored: unknown): PhonePhoto[] {
  return (Array.isArray(stored) ? stored : [])
    .filter((photo) => isRecord(photo) && /^[0-9a-z]{1,24}$/.test(String(photo.id)) && isJpeg(photo.data))
    .slice(0, MAX_PHOTOS)
    .map(({ id, data, land, t }) => ({
      id: String(id),
      data,
      land: Boolean(land),
      t: typeof t === 'number' ? t : 0,
    }));
}

export function createPhotoStore(disk: PhotoDisk, onChange: () => void): PhotoStore {
  let photos: readonly PhonePhoto[] = [];
  /** Reading and every writing, one after the other: each writes the whole list. */
  let disks: Promise<unknown> = disk.read().then(
    (stored) => {
      photos = readPhotos(stored);
      onChange();
    },
    () => {},
  );

  function inTurn<T>(run: () => Promise<T>): Promise<T> {
    const result = disks.then(run);
    disks = result.catch(() => {});
    return result;
  }

  return {
    get photos() {
      return photos;
    },
    add: (photo) =>
      inTurn(async () => {
        if (photos.length >= MAX_PHOTOS) return false;
        try {
          await disk.write([photo, ...photos]);
        } catch {
          return false;
        }
        photos = [photo, ...photos];
        onChange();
        return true;
      }),
    remove(id) {
      photos = photos.filter((photo) => photo.id !== id);
      onChange();
      inTurn(() => disk.write(photos)).catch(() => {});
    },
  };
}

/** The browser's database. Photos of an older version lie in the local storage and move over once. */
export function browserDisk(): PhotoDisk {
  const database = new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('muralyx', 1);
    request.onupgradeneeded = () => request.result.createObjectStore(TABLE);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
  database.catch(() => {});

  async function read(): Promise<unknown> {
    const request = (await database).transaction(TABLE).objectStore(TABLE).get(KEY);
    return new Promise((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  }

  async function write(photos: readonly PhonePhoto[]): Promise<void> {
    const transaction = (await database).transaction(TABLE, 'readwrite');
    transaction.objectStore(TABLE).put(photos, KEY);
    return new Promise((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
  }

  return {
    write,
    async read() {
      const stored = await read();
      const older = localStorage.getItem(KEY);
      if (older === null) return stored;
      const photos = [...readPhotos(stored), ...readPhotos(parsed(older))].slice(0, MAX_PHOTOS);
      await write(photos);
      localStorage.removeItem(KEY);
      return photos;
    },
  };
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
