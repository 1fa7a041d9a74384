/*
 * Builds the element for one notice: title, optional detail and up to two buttons, coloured by
 * level. The caller puts the returned box on the page and passes in the function that removes it.
 * Nothing is kept here between calls.
 */
import type { PageDocument, PageElement } from '../page'
import { type Styles, styledElement } from './styled-element'
import type { NoticeId, ToastButton, ToastLevel } from './types'

interface NoticeContent {
  readonly id: NoticeId
  readonly level: ToastLevel
  readonly title: string
  /**
   * When empty, no line is drawn for it.
   */
  readonly detail: string
  readonly action: ToastButton | undefined
  readonly cancel: ToastButton | undefined
}

/**
 * The record type demands a colour for every level, so adding a level without one does not
 * compile.
 */
const BACKGROUNDS: Readonly<Record<ToastLevel, string>> = {
  message: '#1f2937',
  success: '#166534',
  info: '#1e3a8a',
  warning: '#854d0e',
  guidance: '#854d0e',
  error: '#991b1b',
}

/**
 * Pointer events are inherited, so the box turns them back on for itself in case its container has
 * them off.
 */
const BOX: Styles = {
  padding: '10px 14px',
  color: '#fff',
  'border-radius': '8px',
  // The hairline parts a dark box from a dark page.
  'box-shadow': 'inset 0 0 0 1px rgb(255 255 255 / 0.12), 0 6px 20px rgb(0 0 0 / 0.22)',
  'overflow-wrap': 'anywhere',
  // A text of any length must leave the notice's first line and its buttons on the screen.
  'max-height': '60vh',
  'overflow-y': 'auto',
  'pointer-events': 'auto',
}

/**
 * Browsers give buttons a font and colour of their own, hence the two inherited values.
 */
const BUTTON: Styles = {
  margin: '8px 0 2px',
  padding: '3px 10px',
  border: '0',
  'border-radius': '6px',
  color: 'inherit',
  font: 'inherit',
  cursor: 'pointer',
}
const ACTION: Styles = { ...BUTTON, background: 'rgb(255 255 255 / 0.18)', 'font-weight': '500' }
const CANCEL: Styles = { ...BUTTON, background: 'none', 'text-decoration': 'underline' }

/** Texts are drawn as text, never as markup. A button closes the notice before it acts. */
export function drawNoticeBox(document: PageDocument, content: NoticeContent, close: () => void): PageElement {
  const box = styledElement(document, 'div', { ...BOX, background: BACKGROUNDS[content.level] })
  // Screen readers interrupt for an alert, but announce a status when they are idle.
  box.setAttribute('role', content.level === 'error' ? 'alert' : 'status')
  box.setAttribute('data-level', content.level)
  // As an attribute the id becomes text, so 7 and "7" look the same here.
  box.setAttribute('data-notice-id', String(content.id))

  box.append(styledElement(document, 'div', { 'font-weight': '500' }, content.title))
  if (content.detail) box.append(styledElement(document, 'div', { opacity: '0.85' }, content.detail))

  const addButton = (button: ToastButton | undefined, styles: Styles) => {
    // A button without a text label or a callable handler is left out, and the undefined answer is
    // why the cancel mark below is set with optional chaining.
    if (typeof button?.label !== 'string' || typeof button.onClick !== 'function') return undefined
    const element = styledElement(document, 'button', styles, button.label)
    element.setAttribute('type', 'button')
    element.addEventListener('click', () => {
      // Closing first means the notice is gone even if the handler throws.
      close()
      button.onClick()
    })
    box.append(element)
    return element
  }
  addButton(content.action, ACTION)
  addButton(content.cancel, CANCEL)?.setAttribute('data-notice-cancel', '')
  return box
}
