import { messageOf } from '@quendal/kit/message-of'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { readWholeFile } from '../../main/whole-file'

/** Reads a file that a person wrote, and tells all that is wrong with it at once. */
export class JsonFields {
  readonly #file: string
  readonly #fields: unknown
  readonly #mistakes: string[] = []

  constructor(file: string) {
    const text = readWholeFile(file)
    if (text === null) throw new Error(`There is no file ${file}.`)
    this.#file = file
    try {
      this.#fields = JSON.parse(text)
    } catch (error) {
      throw new Error(`${file} is no JSON: ${messageOf(error)}`)
    }
  }

  /** The field's text. `what` says what it has to be. */
  text(name: string, what = 'a text', fits: (value: string) => boolean = (value) => value.trim() !== ''): string {
    const value = textFieldOf(this.#fields, name)
    if (!fits(value)) this.#mistakes.push(`"${name}" must be ${what}.`)
    return value
  }

  /** Throws when any field that was read does not fit. */
  check(): void {
    if (this.#mistakes.length > 0) throw new Error([`In ${this.#file}:`, ...this.#mistakes].join('\n  '))
  }
}
