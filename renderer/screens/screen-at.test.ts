/*
 * Checks how addresses become screens, above all the malformed ones.
 */
import { expect, test } from 'vitest'
import { screenAt } from './screen-at'

// 'constructor' is a name that every plain object inherits, a lone '%' is no valid escape and
// stays as it is, and only the last part of the path counts.
test.for([
  ['signing-in.html?failed=No+browser.', { name: 'signing-in', reason: 'No browser.' }],
  ['problem.html?kind=crashed&detail=killed', { name: 'problem', kind: 'crashed', detail: 'killed' }],
  ['problem.html', { name: 'problem', kind: 'failed', detail: '' }],
  ['problem.html?kind=constructor', { name: 'problem', kind: 'failed', detail: '' }],
  ['offline.html?detail=%', { name: 'offline', detail: '%' }],
  ['signed-out.html?asked=1', { name: 'signed-out', reason: '', asked: true }],
  ['offline.html/other?asked=true', { name: 'signed-out', reason: '', asked: false }],
] as const)('%s', ([address, screen]) => {
  expect(screenAt(new URL(address, 'file:///renderer/'))).toEqual(screen)
})
