import { ownValue } from '@quendal/kit/own-value'
import type { AppIconGlyph } from './drawing'

interface AdminDrawing {
  readonly label: string
  readonly glyph: AppIconGlyph
}

/** The same in the light and the dark theme. */
export const ADMIN_TILE_COLOR = '#16181D'

/** Marks that only admins see. They belong to no feature area. */
export const ADMIN_DRAWINGS: Readonly<Record<string, AdminDrawing>> = {
  models: {
    label: 'Models',
    glyph: {
      s:
        'M8 6h8a2 2 0 0 1 2 2v8a2 2 0 0 1 -2 2h-8a2 2 0 0 1 -2 -2v-8a2 2 0 0 1 2 -2z' +
        'M9.5 2.5v3.5M14.5 2.5v3.5M9.5 18v3.5M14.5 18v3.5M2.5 9.5h3.5M2.5 14.5h3.5M18 9.5h3.5M18 14.5h3.5',
      n: [12, 12, 2.4],
      tile: [12, 12, 30.5, 2.04],
    },
  },
}

export function adminDrawing(id: string): AdminDrawing | undefined {
  return ownValue(ADMIN_DRAWINGS, id)
}
