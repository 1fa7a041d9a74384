// Names that hosts of pages and forms build their own pages with, or check their classes against.
import {
  MOTION_BOTTOM_SHEET,
  MOTION_COPIED_CHECK,
  MOTION_DIALOG,
  MOTION_FLOATING_BAR,
  MOTION_HINT_BEACON,
  MOTION_OVERLAY,
  MOTION_POPPER,
  MOTION_POPPER_STILL,
  MOTION_PULSE,
  MOTION_SHEET,
  MOTION_SHIMMER,
  MOTION_SPIN,
} from '@quendal/design-system/layers/motion'

export const PAGE_WIDTH_CLASS = { full: 'page-full', standard: 'page-standard' } as const
export const PAGE_MAX_WIDTH_VAR = 'var(--orvek-page-max-w)'
export const FORM_COLUMN_CLASS = 'form-column'
export const FORM_COLUMN_START_CLASS = 'form-column-start'

export const ALL_MOTION_CLASSES = [
  MOTION_OVERLAY,
  MOTION_DIALOG,
  MOTION_BOTTOM_SHEET,
  MOTION_POPPER,
  MOTION_POPPER_STILL,
  MOTION_SHEET.top,
  MOTION_SHEET.bottom,
  MOTION_SHEET.left,
  MOTION_SHEET.right,
  MOTION_SHEET.center,
  MOTION_PULSE,
  MOTION_SHIMMER,
  MOTION_SPIN,
  MOTION_HINT_BEACON,
  MOTION_FLOATING_BAR,
  MOTION_COPIED_CHECK,
]

/** General classes that hosts are not to use in place of ours. */
export const FORBIDDEN_HOST_MOTION_UTILITIES = [
  'animate-in',
  'animate-out',
  'fade-in',
  'fade-out',
  'zoom-in',
  'zoom-out',
  'slide-in-from',
  'slide-out-to',
  'animate-accordion',
  'animate-slide-down',
  'animate-slide-up',
  'animate-pulse',
  'animate-spin',
]
