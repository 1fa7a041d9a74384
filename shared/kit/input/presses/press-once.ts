/**
 * Keeps from a page written in HTML what the engine makes of a press that is meant once. It travels there as text, and so uses
 * nothing around it.
 */
export function pressOnce(page: Document): void {
  const drop = (press: Event) => {
    press.preventDefault()
    press.stopImmediatePropagation()
  }

  // The engine presses a button, or sends a form, for every repeat of a held Enter.
  const dropHeldEnter = (press: KeyboardEvent) => {
    const [target] = press.composedPath()
    const takesLines = target instanceof HTMLElement && (target.localName === 'textarea' || target.isContentEditable)
    if (press.key === 'Enter' && press.repeat && !takesLines) drop(press)
  }
  addEventListener('keydown', dropHeldEnter, true)

  // The second half of a double press presses nothing that wasn't there at its first, or it would close the next row, too. Many
  // pages draw everything anew at each press: there, a button is the same by its words, unless its row stood elsewhere.
  let first = { pressed: null as Element | null, words: '', row: '', elsewhere: '' }
  const dropSecondHalf = (press: MouseEvent) => {
    const target = press.target as Element
    const button = target.closest('a, button, label, summary')
    const pressed = button ?? target
    let around = pressed
    while (around.parentElement && around.textContent === pressed.textContent) around = around.parentElement
    const row = around.textContent
    // A button may count.
    const words = button ? button.textContent.replaceAll(/\d+/g, '') : target.textContent
    const isOther = words !== first.words || (row !== first.row && first.elsewhere.includes(row))
    if (press.detail === 2 && pressed !== first.pressed && isOther) drop(press)
    if (press.detail === 1) first = { pressed, words, row, elsewhere: page.body.textContent.replace(row, '') }
  }
  addEventListener('click', dropSecondHalf, true)
}
