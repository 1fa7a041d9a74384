const LOWER_CASE_UUID = /^[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}$/
/** Also among other words. */
export const UUID_IN_TEXT = /[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}/i
const RFC_VERSION_AND_VARIANT = /^.{14}[1-5].{4}[89ab]/i

const SHORT_ID_LENGTH = 8
const LONGEST_WHOLE_ID = 16

/** A text that was seen to be a UUID. The mark keeps a refused text a `string` for the compiler. */
type Uuid = string & { readonly isUuid: true }

export function isUuid(value: unknown): value is Uuid {
  return typeof value === 'string' && isLowerCaseUuid(value.toLowerCase())
}

export function isTrimmedUuid(value: unknown): boolean {
  return typeof value === 'string' && isUuid(value.trim())
}

export function isLowerCaseUuid(value: unknown): value is Uuid {
  return typeof value === 'string' && LOWER_CASE_UUID.test(value)
}

/** A UUID of one of the versions 1 to 5, in the standard variant. */
export function isRfcUuid(value: unknown): value is Uuid {
  return isUuid(value) && RFC_VERSION_AND_VARIANT.test(value)
}

/** The value of an option as a search compares it. Nobody sees an id, and most ids hold whatever digit is typed. */
export const valueToSearch = (value: string): string => (isUuid(value) ? '' : value)

/** An id as people see it. In the mode "auto" only a long one, such as a UUID, is shortened. */
export function displayId(id: string, mode: 'auto' | 'short' | 'full' = 'auto'): string {
  if (mode === 'full') return id
  return mode === 'short' || id.length > LONGEST_WHOLE_ID ? id.slice(0, SHORT_ID_LENGTH) : id
}
