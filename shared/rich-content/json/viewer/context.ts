import type { JsonDocument } from './document'
import type { JsonEdit } from './edit-state'
import type { JsonTable } from './tables'
import type { AvailableViews, JsonView } from './views'

export interface JsonComparison {
  readonly value: unknown
  /** The text that the value was read from, where it is known. */
  readonly document?: JsonDocument
  readonly label?: string
  readonly currentLabel?: string
}

export interface JsonEditOptions {
  parseEdit?(text: string): unknown
  readonly formatOnBlur?: boolean
  readonly tabIndents?: boolean
  readonly applyLabel?: string
  readonly editPlaceholder?: string
  /** Told of every text that is written, and what is wrong with it. */
  onEditState(state: { text: string; error: string | null }): void
  /** Keys are still being pressed in a text too long to be checked at each of them. */
  onTyping(): void
  /** Only where edits are applied. */
  apply?(): void
  readonly applying: boolean
  readonly applyError?: string
  readonly changedElsewhere: boolean
}

/**
 * What the viewer hands its panes and the end of its header. Whatever is worked out from the text (`data`, `tables`,
 * `prettyText`, `metrics`) is so when it is first read, and then kept with the document.
 */
export interface JsonViewContext {
  /** The text that is shown, with all that is known of it. */
  readonly document: JsonDocument
  /** Numbers that the engine can't hold are exact ones, as `isExactNumber` tells; `jsonTextOf` writes them. */
  readonly data: unknown
  readonly hasData: boolean
  readonly prettyText: string
  readonly tables: readonly JsonTable[]
  readonly tabular: boolean
  /** The lines and bytes of `prettyText`, in words. */
  readonly metrics: string
  /** The label, or "JSON". */
  readonly label: string

  /** Whether the owner gets each edit at once. */
  readonly editable: boolean
  /** Whether there is a copy that the owner doesn't know. */
  readonly edited: boolean
  /** Takes a text that `checkEdit` has passed. */
  commit(edit: JsonEdit): unknown
  /** The same for a text that doesn't come from the edit field, which then shows it. */
  write(edit: JsonEdit): unknown
  reset(): void
  /** Rises whenever the edited text has to be taken from `prettyText` afresh. */
  readonly resets: number
  /** Whose last reset it was. The person's can be undone in the field. */
  readonly resetBy: 'person' | 'owner'
  readonly editOptions: JsonEditOptions

  readonly compareTo?: JsonComparison
  readonly surfaceName?: string
  readonly selectPath?: (keys: readonly string[], value: unknown) => void
  readonly selectedPath?: readonly string[]

  /** In pixels. */
  readonly bodyHeight: number
  readonly fill: boolean
  readonly view: JsonView
  pick(view: JsonView): void
  readonly available: AvailableViews
}

type Given = Omit<JsonViewContext, keyof Omit<WorkedOut, 'document'>>

/** A class, since its getters aren't enumerable: React's development build reads all that it can list in a prop. */
class WorkedOut {
  declare readonly document: JsonDocument

  get data() {
    return this.document.value
  }
  get prettyText() {
    return this.document.prettyText
  }
  get tables() {
    return this.document.tables
  }
  get tabular() {
    return this.tables.length > 0
  }
  get metrics() {
    return this.document.metrics
  }
}

export const jsonViewContext = (given: Given): JsonViewContext => Object.assign(new WorkedOut(), given)

/** Compares an edited copy with what is saved, and reads that only when it is asked for. */
export class ComparedWithSaved implements JsonComparison {
  readonly label = 'Saved'
  readonly currentLabel = 'Draft'

  constructor(readonly document: JsonDocument) {}

  get value(): unknown {
    return this.document.value
  }
}
