import type { AdminTool } from '../admin/admin';
import type { Game } from './game';

/** Every tool of moderators and administrators, fetched with the first right. A new one is one entry here. */
export function createAdminTools(_game: Game): readonly AdminTool[] {
  return [];
}
