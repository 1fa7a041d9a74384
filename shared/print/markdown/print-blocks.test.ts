/*
 * Checks that blocks with equal keys are listed once, and that a renderer which throws or hangs
 * costs only its own block, while the other forms still arrive.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { listPrintBlocks, resolvePrintBlocks } from './print-blocks'

const fence = (type: string, body = 'a') => `\`\`\`${type}\n${body}\n\`\`\`\n`

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('each block is asked for once, those inside artifacts too', () => {
  // Types are compared in lower case, so the two fences are one request. The artifact has the same
  // type and body but another source, which gives it a key of its own.
  const markdown = `${fence('Chart')}${fence('chart')}<artifact type="chart">\na\n</artifact>\n<artifact>\n${fence('map')}</artifact>`
  expect(listPrintBlocks(markdown).map(({ source, type }) => `${source} ${type}`)).toEqual([
    'fence chart',
    'artifact chart',
    'artifact ',
    'fence map',
  ])
})

test('a block that fails, or that never answers, is printed as a notice', async () => {
  vi.useFakeTimers()
  const complain = vi.spyOn(console, 'error').mockImplementation(() => {})
  const markdown = ['fails', 'good', 'hangs', 'plain'].map((type) => fence(type)).join('')
  const forms = resolvePrintBlocks(markdown, 'article', ({ type }) => {
    if (type === 'fails') throw new Error('no')
    if (type === 'hangs') return new Promise(() => {})
    return type === 'good' ? { html: 'b' } : null
  })
  // As long as `LONGEST_WAIT_MS`. The blocks wait side by side, so one advance is enough.
  await vi.advanceTimersByTimeAsync(30_000)
  // The block `plain` got null and so has no entry.
  expect([...(await forms)]).toEqual([
    ['fence\0fails\0a', { notice: 'This fails could not be prepared for print.' }],
    ['fence\0good\0a', { html: 'b' }],
    ['fence\0hangs\0a', { notice: 'This hangs could not be prepared for print.' }],
  ])
  expect(complain).toHaveBeenCalledTimes(2)
})
