/** Shapes that callers draw with attributes of their own: one `path` for each entry, in order. */
export const STROKE_ICON_PATHS = {
  portal: [
    'M10 8h10a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H10a2 2 0 0 1-2-2V10a2 2 0 0 1 2-2z',
    'M4 16a2 2 0 0 1-2-2V4a2 2 0 0 1 2-2h10a2 2 0 0 1 2 2',
  ],
  'copy-transform': [
    'M8 5V4a2 2 0 0 1 2-2h9a2 2 0 0 1 2 2v5M15 11.5V11a2 2 0 0 0-2-2H4a2 2 0 0 0-2 2v9a2 2 0 0 0 2 2h9a2 2 0 0 0 2-2v-.5M9 15.5h13m-3-3 3 3-3 3',
  ],
} as const

export const STROKE_ICON_VIEWBOXES = { portal: '0 0 24 24', 'copy-transform': '0 0 24 24' } as const
