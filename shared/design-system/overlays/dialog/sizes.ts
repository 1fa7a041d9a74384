export const DIALOG_SIZES = {
  xs: 'w-full max-w-sm',
  sm: 'w-full max-w-md',
  md: 'w-full max-w-lg',
  form: 'w-full max-w-xl',
  lg: 'w-full max-w-[min(42rem,100vw-2rem)]',
  xl: 'w-full max-w-[min(56rem,100vw-2rem)]',
  '2xl': 'w-full max-w-[min(72rem,100vw-2rem)]',
  full: 'w-full max-w-[calc(100vw-2rem)]',
  screen: 'h-dvh max-h-none w-full max-w-none rounded-none sm:rounded-none',
  fit: 'w-fit max-w-[min(64rem,100vw-2rem)]',
} as const

/** The footer reads `--dialog-pad` to reach the card's edges. In a narrow window it does not grow with the text. */
export const DIALOG_PADDINGS = {
  default: 'gap-4 [--dialog-pad:min(1.5rem,7.5vw)]',
  compact: 'gap-3 [--dialog-pad:min(1rem,5vw)]',
  tight: 'gap-2 [--dialog-pad:0.75rem]',
  none: 'gap-0 [--dialog-pad:0px]',
} as const

export const SHEET_FORM_PADDINGS = { ...DIALOG_PADDINGS, default: 'gap-4 [--dialog-pad:min(1rem,5vw)]' } as const

export const SCRIMS = { soft: 'bg-(--orvek-overlay-scrim-soft)', dim: 'bg-(--orvek-overlay-scrim)' } as const

export const SCRIM_CLASS = 'fixed inset-0 z-[10000]'
