import type { FieldFormat } from '@quendal/design-system/value-formats'

/** A copy as a model reads it. */
export interface AgentCopyPayload {
  readonly kind: string
  readonly location: string
  readonly description: string
  readonly data: unknown
  readonly summary: string
  readonly attributes?: Readonly<Record<string, unknown>>
  readonly context?: unknown
}

/** One more way to copy, which the controls offer among their own. */
export interface CopyChoice {
  readonly id: string
  readonly label: string
  readonly section: string
  readonly hint?: string
  /** What is handed on. It is called when somebody chooses it. */
  prepare(): unknown
}

export interface SheetColumn {
  readonly id: string
  readonly label: string
  readonly format?: FieldFormat
}

/** How far a long read has come, and whether anybody still wants it. */
export interface ReadProgress {
  readonly signal: AbortSignal
  tell(done: number, total: number): void
  /** Says something that whoever takes the rows along should know of them. */
  note(sentence: string): void
}

export interface CopyControlsSettings {
  readonly size?: 'icon' | 'xs' | 'sm' | 'toolbar'
  /** Tells this control from the others of the page. */
  readonly sourceId: string
  readonly label: string
  /** Which rows are meant, where somebody could think of others. */
  readonly extent?: string
  readonly dataType?: string
  readonly human?: () => string
  readonly json?: () => unknown
  readonly data?: () => unknown
  readonly agent?: () => AgentCopyPayload
  readonly references?: readonly unknown[] | (() => readonly unknown[])
  /** Transparent when absent. */
  readonly triggerVariant?: 'outline' | 'glass' | (string & {})
  readonly aiVariants?: readonly CopyChoice[]
  readonly aiCustom?: unknown
  readonly export?: {
    readonly items: readonly unknown[]
    /** The name of the files that are made, without an ending; by default the label. */
    readonly fileName?: string
    /** Ends when every row is here, since a file holds all of them. */
    whenWhole?(progress: ReadProgress): Promise<void>
    sheetRows?(): readonly unknown[]
    sheetColumns?(): readonly SheetColumn[]
  }
  readonly className?: string
  readonly disabled?: boolean
  /** Something else opens the controls. */
  readonly triggerHidden?: boolean
  /** False lets a press on the button also reach the row around. */
  readonly stopPropagation?: boolean
}
