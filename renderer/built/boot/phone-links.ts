import { copyWithNotice } from '@quendal/kit/clipboard'
import { isSecondHalf } from '@quendal/kit/presses/double-press'

/** The number that an address dials, without what may follow it there; nothing for any other address. */
const dialledBy = (address: string): string | undefined =>
  /^tel:([-+\d\s().*#]+)/i.exec(address.trim().replaceAll('%20', ' '))?.[1]?.trim()

/**
 * Nothing calls from here, so a press on a phone number copies it. Only a person's own press does: a page that presses
 * its links by itself would write to the clipboard.
 */
export function copyPressedPhones(): () => void {
  const hearPress = (event: MouseEvent) => {
    const { target, isTrusted, defaultPrevented } = event
    const number =
      target instanceof Element && dialledBy(target.closest('a[href], area[href]')?.getAttribute('href') ?? '')
    if (!number || !isTrusted || defaultPrevented) return
    event.preventDefault()
    // The second half of a double press would only say it again.
    if (!isSecondHalf(event)) void copyWithNotice(number, `Copied ${number}`)
  }
  document.addEventListener('click', hearPress)
  return () => document.removeEventListener('click', hearPress)
}
