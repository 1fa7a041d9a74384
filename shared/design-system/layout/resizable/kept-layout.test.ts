/*
 * Checks that a split's layout can be read again under other panel ids, and that unusable texts or
 * a failing storage count as no layout. A small storage over a Map shows what is really kept.
 */
import { expect, test } from 'vitest'
import { splitLayouts } from './kept-layout'

/**
 * The key holds the panel ids with the prefix of one split; the kept key is the same without it.
 */
const KEY = 'react-resizable-panels:orvek-split:mail:_r1_-leading:_r1_-trailing'
const KEPT_KEY = 'react-resizable-panels:orvek-split:mail:leading:trailing'

function storageOf(entries: [string, string][] = []) {
  const kept = new Map(entries)
  return {
    kept,
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => void kept.set(key, value),
    removeItem: (key: string) => void kept.delete(key),
  }
}

test('a layout that one split kept is read by the next, whose panels have other ids', () => {
  const storage = storageOf()
  splitLayouts(storage, '_r1_-').setItem(KEY, '{"_r1_-leading":30,"_r1_-trailing":70}')
  expect([...storage.kept]).toEqual([[KEPT_KEY, '{"leading":30,"trailing":70}']])
  expect(splitLayouts(storage, '_r7_-').getItem(KEY.replaceAll('_r1_-', '_r7_-'))).toBe(
    '{"_r7_-leading":30,"_r7_-trailing":70}',
  )
})

// Each text fails one of the checks: valid JSON, exactly two panes, numbers from 0 to 100, a sum
// above 0. The last one parses to Infinity.
test.for([
  '',
  '{"leading":',
  'null',
  '[30,70]',
  '{"leading":30}',
  '{"leading":30,"trailing":70,"third":0}',
  '{"leading":"30","trailing":70}',
  '{"leading":-5,"trailing":105}',
  '{"leading":0,"trailing":0}',
  '{"leading":1e999,"trailing":1}',
])('%s counts as no layout', (text) => {
  expect(splitLayouts(storageOf([[KEPT_KEY, text]]), '_r1_-').getItem(KEY)).toBeNull()
})

test('a storage that refuses changes nothing', () => {
  const refuse = () => {
    throw new Error('No.')
  }
  const layouts = splitLayouts({ getItem: refuse, setItem: refuse, removeItem: refuse }, '_r1_-')
  layouts.setItem(KEY, '{}')
  expect(layouts.getItem(KEY)).toBeNull()
})
