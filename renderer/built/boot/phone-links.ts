import { copyWithNotice } from '@quendal/kit/clipboard'
import { isSecondHalf } from '@quendal/kit/presses/double-press'

/** What a person dials, without what may follow it in an address. */
const NUMBER = /^tel:([-+\d\s().*#]+)/i

function numberIn(link: Element | null): string | undefined {
  const address = link?.getAttribute('href')?.trim().replaceAll('%20', ' ') ?? ''
  return NUMBER.exec(address)?.[1]?.trim()
}

/**
 * Nothing calls from here, so a press on a phone number copies it. Only a person's own press does: a page that presses
 * its links by itself would write to the clipboard.
 */
export function copyPressedPhones(): () => void {
  const hearPress = (event: MouseEvent) => {
    const { target, isTrusted, defaultPrevented } = event
    const number = target instanceof Element && numberIn(target.closest('a[href], area[href]'))
    if (!number || !isTrusted || defaultPrevented) return
    event.preventDefault()
    // The second half of a double press would only say it again.
    if (!isSecondHalf(event)) void copyWithNotice(number, `Copied ${number}`)
  }
  document.addEventListener('click', hearPress)
  return () => document.removeEventListener('click', hearPress)
}
