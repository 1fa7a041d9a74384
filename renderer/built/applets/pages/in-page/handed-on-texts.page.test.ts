import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { inertTexts, JOINERS } from '../bridge/inert-texts'
import { handOnAsWritten } from './handed-on-texts'

handOnAsWritten(document, JOINERS)

const CODE = '<input name="q"> <button onclick="find()">Find</button>'

/** What a key of the clipboard takes along of an element that shows a row's text. */
async function taken(element: HTMLElement, key: string): Promise<string | undefined> {
  let text: string | undefined
  const note = ({ clipboardData }: ClipboardEvent) => {
    text = clipboardData?.getData('text/plain')
  }
  document.body.append(element)
  addEventListener(key, note as EventListener)
  onTestFinished(() => {
    element.remove()
    removeEventListener(key, note as EventListener)
  })
  if (element instanceof HTMLTextAreaElement) element.select()
  else getSelection()?.selectAllChildren(element)
  await userEvent[key as 'copy' | 'cut']()
  return text
}

test('code that somebody copies out of a row is what was written there', async () => {
  const shown = Object.assign(document.createElement('pre'), { textContent: inertTexts(CODE) })
  expect(shown.textContent).not.toBe(CODE)
  expect(await taken(shown, 'copy')).toBe(CODE)
})

test('so is what they cut out of a field, and that is gone there', async () => {
  const field = Object.assign(document.createElement('textarea'), { value: inertTexts(CODE) })
  expect(await taken(field, 'cut')).toBe(CODE)
  expect(field.value).toBe('')
})
