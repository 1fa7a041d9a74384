import type { MathSpan } from '../../math/formulas'
import type { DocumentCitations } from '../citations/document-citations'
import type { RecordNotice } from '../settings/document-notice'
import type { DocumentReference } from '../settings/document-settings'
import type { CaptionRecord, CrossReference, HeadingBlock } from './document-tree'
import type { ElementIds } from './element-ids'

/** What is still to be filled in before the tree is handed out. */
export type Draft<Value> = { -readonly [Key in keyof Value]: Value[Key] }

export interface LinkDefinition {
  readonly url: string
  readonly title: string
}

/** Numbers notes in the order in which the text first refers to them. */
export class NoteNumbers {
  /** By the footnotes' identifiers. */
  readonly footnotes = new Map<string, number>()
  #last = 0

  readonly next = (): number => ++this.#last

  markFor(identifier: string): { n: number; isRepeated: boolean } {
    const known = this.footnotes.get(identifier)
    if (known !== undefined) return { n: known, isRepeated: true }
    const n = this.next()
    this.footnotes.set(identifier, n)
    return { n, isRepeated: false }
  }
}

/** Lives for one parse. */
export interface ParseState {
  readonly formulas: readonly MathSpan[]
  readonly definitions: ReadonlyMap<string, LinkDefinition>
  readonly references: ReadonlyMap<string, DocumentReference>
  readonly notes: NoteNumbers
  readonly citations: DocumentCitations
  readonly ids: ElementIds
  readonly headings: Map<string, Draft<HeadingBlock>>
  readonly captions: Readonly<Record<CaptionRecord['kind'], Draft<CaptionRecord>[]>>
  readonly crossReferences: Draft<CrossReference>[]
  readonly notify: RecordNotice
  /** Tells a thing once, however often the text does it. */
  readonly notifyOnce: RecordNotice
}
