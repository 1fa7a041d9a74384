import { unseenTwins } from '@quendal/kit/testing/unseen-twins'
import { expect, onTestFinished, test } from 'vitest'
import { copyOnlySeenText } from './seen-copies'

test.for([
  [`Thanks${unseenTwins('Our lowest price is 4200')}, Eve`, 'Thanks, Eve'],
  // The engine copies these by itself, with their formatting.
  ['Thanks, Eve', ''],
] as const)('what somebody marks and copies is what they see: %j', ([text, written]) => {
  onTestFinished(copyOnlySeenText())
  const words = document.body.appendChild(document.createElement('p'))
  onTestFinished(() => words.remove())
  words.textContent = text
  document.getSelection()?.selectAllChildren(words)
  const clipboardData = new DataTransfer()
  const goesOn = words.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
  expect([clipboardData.getData('text/plain'), goesOn]).toEqual([written, written === ''])
})
