/** Options are stored with a field, so nothing about them is certain. */
export type FormatOptions = Readonly<Record<string, unknown>>

/** The format that a field names. */
export interface FieldFormat {
  readonly id: string
  readonly options?: FormatOptions
}

export interface ValueFormat {
  /** Its name in words, for the sentence that says a value does not fit it. */
  readonly label: string
  /** The value's text; null for a value that it cannot show. */
  format(value: unknown, options: FormatOptions): string | null
  /** The text for the first paint, for a format whose text would differ from one paint to the next. */
  hydrationFormat?(value: unknown): string | null
}

export interface FormattedValue {
  /** False when the format refused the value; `text` is then the stored value. */
  readonly ok: boolean
  readonly text: string
  readonly empty: boolean
  /** What the first paint showed, where that differs from `text`. */
  readonly hydrationText?: string
  /** The sentence that goes with a refused value. */
  readonly reason?: string
}

/** A format that first reads the value, and refuses it when the reader answers null. */
export function readingFormat<Read>(
  label: string,
  read: (value: unknown) => Read | null,
  text: (read: Read, options: FormatOptions) => string,
): ValueFormat {
  return {
    label,
    format(value, options) {
      const reading = read(value)
      return reading === null ? null : text(reading, options)
    },
  }
}
