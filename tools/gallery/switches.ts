import { createContext, useContext } from 'react'

/** Each switch by its name in the address and on the command line, with its label. */
export const SWITCH_LABELS = {
  dark: 'Dark',
  reducedMotion: 'Reduced motion',
  largeText: '200 % text',
  narrow: '320 px',
  rightToLeft: 'Right to left',
  touch: 'Touch',
  phoneSheet: 'Phone sheet',
  many: '500 of it',
  platform: 'Running ./start',
} as const

type SwitchName = keyof typeof SWITCH_LABELS

export const SWITCH_NAMES = Object.keys(SWITCH_LABELS) as SwitchName[]

/** What plays the page around rich content. */
export const HOST_LABELS = {
  late: 'Host after 3 s',
  failing: 'Failing host',
  application: 'The application’s',
} as const

export type Switches = Readonly<Record<SwitchName, boolean>> & {
  /** The id of an accent; empty for none. */
  readonly accent: string
  /** A key of `HOST_LABELS`; empty for none. */
  readonly host: string
}

export function readSwitches(query: URLSearchParams): Switches {
  const flags = Object.fromEntries(SWITCH_NAMES.map((name) => [name, query.has(name)])) as Record<SwitchName, boolean>
  return { ...flags, accent: query.get('accent') ?? '', host: query.get('host') ?? '' }
}

/** The width that the switches give the stage; nothing when it may fill the window. */
export function stageWidth({ narrow, phoneSheet }: Switches): number | undefined {
  if (narrow) return 320
  return phoneSheet ? 390 : undefined
}

export const SwitchesContext = createContext(readSwitches(new URLSearchParams()))

/** The stage applies every switch itself but `many`, which a section answers by drawing 500 of its piece. */
export function useSwitches(): Switches {
  return useContext(SwitchesContext)
}
