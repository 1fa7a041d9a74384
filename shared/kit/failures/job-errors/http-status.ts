const BARE_STATUS = /^(?:(?:HTTP(?:\s*Error)?|Status(?:\s*Code)?)\s*)?(?:[:-]\s*)?\d{3}(?:\s*[.:!])?$/i

/** Whether the text says nothing but an HTTP status, as "HTTP 404" does. */
export function isBareHttpStatus(text: string | null | undefined): boolean {
  return BARE_STATUS.test(text?.trim() ?? '')
}
