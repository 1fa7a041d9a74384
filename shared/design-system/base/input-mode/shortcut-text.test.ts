/*
 * Checks which key events a written shortcut matches, and how it is shown.
 */
import { expect, test } from 'vitest'
import { formatTapShortcut, matchesTapShortcut } from './shortcut-text'

const INPUT = { tagName: 'INPUT' } as HTMLElement

// Shift counts for letters, digits and named keys, not for punctuation: 'mod+k' refuses it, '?'
// takes both. In a field only shortcuts with mod match, so 'escape' is ignored there and
// 'mod+enter' is not.
test.for([
  ['mod+k', { key: 'k', ctrlKey: true }, true],
  ['Mod+K', { key: 'k', metaKey: true }, true],
  ['mod+k', { key: 'K', ctrlKey: true, shiftKey: true }, false],
  ['mod+k', { key: 'k', ctrlKey: true, altKey: true }, false],
  ['k', { key: 'k', ctrlKey: true }, false],
  ['?', { key: '?', shiftKey: true }, true],
  ['?', { key: '?' }, true],
  ['escape', { key: 'Escape', target: INPUT }, false],
  ['mod+enter', { key: 'Enter', ctrlKey: true, target: INPUT }, true],
  ['mod++', { key: '+', ctrlKey: true }, true],
] as const)('%s and %o', ([shortcut, event, matches]) => {
  const plain = { metaKey: false, ctrlKey: false, altKey: false, shiftKey: false, target: null }
  expect(matchesTapShortcut({ ...plain, ...event }, shortcut)).toBe(matches)
})

// On a Mac the modifiers are symbols, joined without a plus.
test.runIf(process.platform !== 'darwin')('a shortcut is written in the order of the system', () => {
  expect(['shift+alt+mod+k', 'enter', '/'].map(formatTapShortcut)).toEqual(['Ctrl+Alt+Shift+K', 'Enter', '/'])
})
