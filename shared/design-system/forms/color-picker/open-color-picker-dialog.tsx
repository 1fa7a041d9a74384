import { countDeclined, questionClosed, questionOpened } from '@quendal/design-system/press'
import { createRoot } from 'react-dom/client'
import { ColorPickerDialog, type ColorPickerOptions } from './color-picker-dialog'

/** Asks for a colour on a layer of its own. Null when the person cancels. */
export async function openColorPickerDialog(options: ColorPickerOptions = {}): Promise<string | null> {
  if (typeof document === 'undefined') return null
  const layer = document.body.appendChild(document.createElement('div'))
  layer.dataset.orvekColorPickerLayer = ''
  const root = createRoot(layer)
  const { promise, resolve } = Promise.withResolvers<string | null>()
  root.render(<ColorPickerDialog {...options} open onCancel={() => resolve(null)} onOk={resolve} />)

  questionOpened()
  const color = await promise
  if (color === null) countDeclined()
  questionClosed()
  // Not inside the root's own event, where React refuses to unmount it.
  setTimeout(() => {
    root.unmount()
    layer.remove()
  })
  return color
}
