import { expect, test } from 'vitest'
import { countInfo, structuredInfoText } from './info-text'

test.for<[string, object]>([
  ['**Contact**\r\n\r\n**Mail**\r\n- a\r\n**Phone** \r\n* b\r\n-c', { sectionCount: 2, bulletPoints: 2, wordCount: 8 }],
  ['Prose first.\n**One**\n**Two**', { sectionCount: 2, bulletPoints: 0 }],
  ['**One** and more', { sectionCount: 0, wordCount: 3 }],
])('%j counts as %j', ([text, counts]) => {
  expect(countInfo(text)).toMatchObject(counts)
})

test('a card that is written as JSON reads as words', () => {
  const text = structuredInfoText(undefined, '{"title": "The tower", "items": [{"label": "Height", "value": "330 m"}]}')
  expect(text).toMatch(/^\*\*The tower\*\*\n[\s\S]*Height[\s\S]*330 m/)
  expect(text).not.toContain('{')
})

test('what the server made of a card goes before its text', () => {
  expect(structuredInfoText({ content: 'served' }, 'data', 'raw')).toBe('served')
  expect(structuredInfoText({ content: '' }, undefined, 'raw')).toBe('raw')
  expect(structuredInfoText(undefined, 'data', 'raw')).toBe('data')
  expect(structuredInfoText(undefined, undefined)).toBeUndefined()
})
