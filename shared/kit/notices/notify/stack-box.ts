import type { PageDocument, PageElement } from '../../pages/page-window'
import { type Styles, styledElement } from './styled-element'

export interface StackBox {
  readonly container: PageElement
  /** The button that stands for the notices which are not shown. */
  readonly more: PageElement
}

const CONTAINER: Styles = {
  position: 'fixed',
  right: '1rem',
  bottom: '1rem',
  'z-index': '2147483647',
  display: 'flex',
  'flex-direction': 'column',
  gap: '0.5rem',
  // Not as wide as its content: a wider notice would move the buttons of the others.
  width: 'min(22.5rem, 100vw - 2rem)',
  // What lies below can still be seen and pressed, however large the text.
  'max-height': '60vh',
  'overflow-y': 'auto',
  // Room for the shadows, which would be cut off where the box scrolls.
  'box-sizing': 'content-box',
  margin: '-1rem',
  padding: '1rem',
  font: '0.875rem/1.4 var(--font-sans, system-ui, sans-serif)',
  'pointer-events': 'none',
}

const MORE: Styles = {
  'align-self': 'end',
  'flex-shrink': '0',
  padding: '0.125rem 0.625rem',
  border: '0',
  'border-radius': '1rem',
  background: '#1f2937',
  'box-shadow': 'inset 0 0 0 1px rgb(255 255 255 / 0.12)',
  color: '#fff',
  font: 'inherit',
  'font-size': '0.75rem',
  'unicode-bidi': 'plaintext',
  cursor: 'pointer',
  'pointer-events': 'auto',
}

export function drawStackBox(document: PageDocument): StackBox {
  const container = styledElement(document, 'div', CONTAINER)
  container.setAttribute('data-quendal-notices', '')
  // A modal dialog hides all else from screen readers; this keeps the notices heard.
  container.setAttribute('data-radix-aria-hidden-exclude', '')
  const more = styledElement(document, 'button', MORE)
  more.setAttribute('type', 'button')
  return { container, more }
}
