import { summarizeError } from '@quendal/kit/net-errors'
import { JsonDocument, sameJson } from './document'
import type { JsonEdit } from './edit-state'

export type CheckedEdit =
  | { readonly edit: JsonEdit; readonly error?: undefined; readonly offset?: undefined }
  | {
      readonly edit?: undefined
      readonly error: string
      /** Where the mistake is, if that is known. */
      readonly offset?: number
    }

/** Whether a text that was written can be taken, by the owner's own reader if it has one. */
export function checkEdit(
  text: string,
  parseEdit?: (text: string) => unknown,
  document = new JsonDocument(text),
): CheckedEdit {
  if (!parseEdit) {
    if (text.trim() === '') return { error: 'Empty' }
    const { fault } = document.json
    return fault ? { error: fault.message, offset: fault.offset } : { edit: { document, text } }
  }
  try {
    const value = parseEdit(text)
    const written = JsonDocument.ofValue(value ?? null)
    // The text has digits that the value may have lost.
    const isExact = document.isValid && sameJson(written, document.asPlain)
    return { edit: { document: isExact ? document : written, text, parsed: { value } } }
  } catch (error) {
    return { error: summarizeError(error) }
  }
}
