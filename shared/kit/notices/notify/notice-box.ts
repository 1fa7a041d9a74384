import type { PageDocument, PageElement } from '../../pages/page-window'
import { type Styles, styledElement } from './styled-element'
import type { NoticeId, ToastButton, ToastLevel } from './types'

interface NoticeContent {
  readonly id: NoticeId
  readonly level: ToastLevel
  readonly title: string
  readonly detail: string
  readonly action: ToastButton | undefined
  readonly cancel: ToastButton | undefined
}

const BACKGROUNDS: Readonly<Record<ToastLevel, string>> = {
  message: '#1f2937',
  success: '#166534',
  info: '#1e3a8a',
  warning: '#854d0e',
  guidance: '#854d0e',
  error: '#991b1b',
}

const BOX: Styles = {
  'flex-shrink': '0',
  padding: '0.625rem 0.875rem',
  color: '#fff',
  'border-radius': '0.5rem',
  // The hairline parts a dark box from a dark page.
  'box-shadow': 'inset 0 0 0 1px rgb(255 255 255 / 0.12), 0 6px 20px rgb(0 0 0 / 0.22)',
  'overflow-wrap': 'anywhere',
  'pointer-events': 'auto',
}

/** It scrolls by itself, so that a text of any length leaves the buttons on the screen. */
const TEXT: Styles = { 'max-height': '40vh', 'overflow-y': 'auto' }

/** On a right-to-left page, "7 invoices sent" would else read "invoices sent 7". */
const LINE: Styles = { 'unicode-bidi': 'plaintext', 'text-align': 'match-parent' }

const BUTTON: Styles = {
  margin: '0.5rem 0 0.125rem',
  padding: '0.1875rem 0.625rem',
  border: '0',
  'border-radius': '0.375rem',
  color: 'inherit',
  font: 'inherit',
  cursor: 'pointer',
}
const ACTION: Styles = { ...BUTTON, background: 'rgb(255 255 255 / 0.18)', 'font-weight': '500' }
const CANCEL: Styles = { ...BUTTON, background: 'none', 'text-decoration': 'underline' }

export interface NoticeBox {
  readonly element: PageElement
  readonly text: PageElement
  /** Tells how many notices read the same and share the box. */
  showCount(count: number): void
}

/** Texts are drawn as text, never as markup. A button closes the notice before it acts. */
export function drawNoticeBox(document: PageDocument, content: NoticeContent, close: () => void): NoticeBox {
  const box = styledElement(document, 'div', { ...BOX, background: BACKGROUNDS[content.level] })
  box.setAttribute('role', content.level === 'error' ? 'alert' : 'status')
  box.setAttribute('data-level', content.level)
  box.setAttribute('data-notice-id', String(content.id))

  const text = styledElement(document, 'div', TEXT)
  const title = styledElement(document, 'div', { ...LINE, 'font-weight': '500' }, content.title)
  const count = styledElement(document, 'span', { 'font-weight': '400', opacity: '0.85' })
  title.append(count)
  text.append(title)
  if (content.detail) text.append(styledElement(document, 'div', { ...LINE, opacity: '0.85' }, content.detail))
  box.append(text)

  const addButton = (button: ToastButton | undefined, styles: Styles) => {
    if (typeof button?.label !== 'string' || typeof button.onClick !== 'function') return undefined
    const element = styledElement(document, 'button', styles, button.label)
    element.setAttribute('type', 'button')
    element.addEventListener('click', () => {
      close()
      button.onClick()
    })
    box.append(element)
    return element
  }
  addButton(content.action, ACTION)
  addButton(content.cancel, CANCEL)?.setAttribute('data-notice-cancel', '')
  return {
    element: box,
    text,
    showCount(shown) {
      count.textContent = shown > 1 ? ` ×${shown}` : ''
    },
  }
}
