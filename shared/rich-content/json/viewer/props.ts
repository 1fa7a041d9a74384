import type { ComponentType, ReactNode } from 'react'
import type { JsonComparison, JsonViewContext } from './context'

export interface JsonAction {
  readonly key: string
  readonly label: string
  readonly icon?: ComponentType<{ className?: string }>
  readonly disabled?: boolean
  /** Why it is disabled. */
  readonly reason?: string
  onSelect(): void
}

export interface OrvekJsonProps {
  value?: unknown
  /** JSON that is shown instead of a value, and as it stands when it is none. */
  text?: string
  label?: string
  /** Shown behind the label, in words. */
  blockType?: string
  /** Stands before the label. */
  leading?: ReactNode
  /** Takes each edit at once. The value is plain: whoever stores JSON takes the text, which keeps every digit. */
  onChange?(value: unknown, text: string): unknown
  /** Takes edits when the person applies them. False, a promise of it or an error mean that they were not saved. */
  onApply?(value: unknown, text: string): unknown
  applyLabel?: string
  readOnly?: boolean
  /** Reads edited texts in place of JSON's own rules. It throws for a text that can't be taken. */
  parseEdit?(text: string): unknown
  onEditState?(state: { text: string; error: string | null }): void
  formatOnBlur?: boolean
  tabIndents?: boolean
  editPlaceholder?: string
  onDirtyChange?(dirty: boolean): void
  defaultView?: string
  defaultCollapsed?: boolean
  /** How many levels of containers are open at first; without it all are. */
  defaultDepth?: number
  highlight?: boolean
  /** Marked in the code. */
  find?: string
  lineNumbers?: boolean
  onSelectPath?: JsonViewContext['selectPath']
  selectedPath?: readonly string[]
  /** Of the body, in pixels. */
  maxHeight?: number
  /** Takes the height of its place instead. */
  fill?: boolean
  compareTo?: JsonComparison
  /** The name by which add-ons of text fields know this viewer. */
  surfaceName?: string
  agentCopy?: unknown
  copyPresets?: readonly unknown[]
  moreActions?: readonly JsonAction[]
  /** The text is still arriving. */
  streaming?: boolean
  /** Asks the host's gate before data of a kind is shown; "source" says that it is the source that is shown. */
  kindData?: boolean | 'source'
  className?: string
}

export const DEFAULT_MAX_HEIGHT = 420
