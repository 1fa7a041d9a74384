// How our own syntax looks: whole class names, since the style sheet is made of those that stand in the code.

export const LINK_LOOK = 'text-primary-ink underline'

export const ABBREVIATION_LOOK = ['cursor-help', 'underline', 'decoration-dotted', 'underline-offset-2'] as const

export const MARK_LOOK = ['rounded-sm', 'bg-yellow-300/40', 'px-0.5', 'text-inherit', 'dark:bg-yellow-400/15'] as const

/** Of `:span` and `:mark` with a colour of their own. */
export const MARKED_LOOK = ['rounded-sm', 'px-0.5'] as const

export const KEY_LOOK = [
  'rounded-sm',
  'border',
  'border-border',
  'bg-fill-secondary',
  'px-1',
  'py-px',
  'font-mono',
  'text-[0.85em]',
] as const

type Colors = Readonly<Record<string, string>>

const SHADES = {
  green: 'text-green-800 dark:text-green-300',
  amber: 'text-amber-800 dark:text-amber-300',
  red: 'text-red-800 dark:text-red-300',
  sky: 'text-sky-800 dark:text-sky-300',
}

/** Of a text. */
export const FG_COLORS: Colors = {
  red: SHADES.red,
  orange: 'text-orange-800 dark:text-orange-300',
  amber: SHADES.amber,
  yellow: 'text-yellow-800 dark:text-yellow-300',
  green: SHADES.green,
  teal: 'text-teal-800 dark:text-teal-300',
  blue: 'text-blue-800 dark:text-blue-300',
  indigo: 'text-indigo-800 dark:text-indigo-300',
  purple: 'text-purple-800 dark:text-purple-300',
  pink: 'text-pink-800 dark:text-pink-300',
  gray: 'text-zinc-700 dark:text-zinc-300',
  muted: 'text-muted-foreground',
  primary: 'text-primary-ink',
  success: SHADES.green,
  warning: SHADES.amber,
  danger: SHADES.red,
  info: SHADES.sky,
}

const BACKGROUNDS = {
  green: 'bg-green-300/35 dark:bg-green-400/15',
  red: 'bg-red-300/35 dark:bg-red-400/15',
}

/** Behind a text. */
export const BG_COLORS: Colors = {
  yellow: 'bg-yellow-300/40 dark:bg-yellow-400/15',
  green: BACKGROUNDS.green,
  blue: 'bg-blue-300/35 dark:bg-blue-400/15',
  pink: 'bg-pink-300/35 dark:bg-pink-400/15',
  purple: 'bg-purple-300/35 dark:bg-purple-400/15',
  orange: 'bg-orange-300/35 dark:bg-orange-400/15',
  red: BACKGROUNDS.red,
  gray: 'bg-zinc-300/40 dark:bg-zinc-400/15',
  success: BACKGROUNDS.green,
  warning: 'bg-amber-300/40 dark:bg-amber-400/15',
  danger: BACKGROUNDS.red,
  info: 'bg-sky-300/35 dark:bg-sky-400/15',
}

/** The classes of a colour; none for a name that the table doesn't have. */
export const classesOf = (colors: Colors, name: string | null | undefined): string[] =>
  name && Object.hasOwn(colors, name.toLowerCase()) ? (colors[name.toLowerCase()] ?? '').split(' ') : []
