/*
 * Turns the input that a parked run waits for into a question to show, and keeps one such question
 * in memory and in storage. `of` hands it out by the id of its run, so a question left over from
 * another run is never taken for the current one. Keeping a new question replaces the old.
 */
import type { ParkedForInput } from '@quendal/intelligence/run'
import { type PageStorage, storedJson } from '@quendal/kit/page-storage'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'

/** What an agent asks the person, and waits for. */
export interface Asked {
  readonly requestId: string
  readonly message: string | null
  readonly inputs: readonly { readonly name: string; readonly label: string }[]
  readonly isSending?: boolean
}

export const askedOf = ({ message, inputs }: ParkedForInput, requestId: string): Asked => ({
  requestId,
  message,
  inputs: inputs.map((input) => {
    // An empty label gives way to the name: an input named `city` with the label `''` is shown as
    // `city`.
    const name = textFieldOf(input, 'name')
    return { name, label: textFieldOf(input, 'label') || name }
  }),
})

const isAsked = (value: unknown): value is Asked =>
  isRecord(value) && typeof value.requestId === 'string' && Array.isArray(value.inputs) && value.inputs.every(isRecord)

/** Remembers the question past a reload: the service says it once, in the stream of the answer. */
export class KeptQuestion {
  #asked: Asked | null = null

  constructor(
    private readonly storage: PageStorage | undefined,
    private readonly name: string,
  ) {}

  keep(asked: Asked): void {
    // Set before the storage is tried. If that throws, for instance because it is full, `of` still
    // finds the question until the page is reloaded.
    this.#asked = asked
    try {
      this.storage?.setItem(this.name, JSON.stringify(asked))
    } catch (failure) {
      console.error("[kept-words] an agent's question could not be kept past a reload", failure)
    }
  }

  /** The question of this run. */
  of(requestId: string): Asked | undefined {
    const stored = storedJson(this.storage, this.name)
    return [this.#asked, isAsked(stored) ? stored : null].find((one) => one?.requestId === requestId) ?? undefined
  }

  forget(): void {
    this.#asked = null
    this.storage?.removeItem(this.name)
  }
}
