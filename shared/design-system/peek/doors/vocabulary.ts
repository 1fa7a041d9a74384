import type { Word } from '@quendal/design-system/attributes'
import { CopyGlyph, DownloadGlyph, EyeGlyph, MessageSquareGlyph, PencilGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { MouseEvent } from 'react'
import type { PeekGlyph } from '../pieces/glyph'

/** The kinds of door, so that one deed has one word and one glyph on every card. */
export const PEEK_DOORS = {
  peek: { icon: EyeGlyph, label: 'Sneak peek', inMenu: false },
  chat: { icon: MessageSquareGlyph, label: 'Open in chat', inMenu: false },
  edit: { icon: PencilGlyph, label: 'Edit', inMenu: false },
  download: { icon: DownloadGlyph, label: 'Download', inMenu: false },
  duplicate: { icon: CopyGlyph, label: 'Duplicate', inMenu: true },
  action: { icon: EyeGlyph, label: 'Run', inMenu: false },
} as const

export interface PeekDoorMenuGroup {
  readonly label?: string
  readonly items: readonly {
    readonly key: string
    readonly label: string
    readonly tone?: string
    onSelect(): unknown
  }[]
}

export interface PeekDoor {
  readonly kind: Word<keyof typeof PEEK_DOORS>
  /** These four are an action door's alone. Its label names its verb. */
  readonly id?: string
  readonly label?: string
  readonly icon?: PeekGlyph
  readonly menu?: readonly PeekDoorMenuGroup[]
  /** Cancelling the event keeps `href` from being followed. Under "More" it is the menu's event. */
  onClick?(event: MouseEvent<HTMLElement> | Event): unknown
  readonly href?: string
  readonly newTab?: boolean
  readonly busy?: boolean
}

export interface PeekDoorFace {
  readonly icon: PeekGlyph
  readonly label: string
  /** It always goes under "More". */
  readonly inMenu?: boolean
}

/** Nothing for a kind that the table lacks, and for an action without a label. */
export function resolvePeekDoor({ kind, icon, label }: PeekDoor): PeekDoorFace | undefined {
  if (kind !== 'action') return ownValue<PeekDoorFace>(PEEK_DOORS, kind)
  const verb = label?.trim()
  return verb ? { ...PEEK_DOORS.action, icon: icon ?? PEEK_DOORS.action.icon, label: verb } : undefined
}

export const peekDoorKey = ({ kind, id }: PeekDoor): string => (kind === 'action' ? `action:${id}` : kind)

type MaybeDoor = PeekDoor | null | undefined | false

/** Of up to three optional doors, those before the first that is missing. */
export function capPeekDoors([first, second, third]: readonly [MaybeDoor?, MaybeDoor?, MaybeDoor?]): PeekDoor[] {
  if (!first) return []
  if (!second) return [first]
  return third ? [first, second, third] : [first, second]
}
