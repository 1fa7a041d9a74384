import { expect, test } from 'vitest'
import { plainNoticeText } from '.'
import { CLEANED_TEXTS, UNTOUCHED_TEXTS } from './testing/cases'

test("the page's engine reads the patterns as Node does", () => {
  expect(CLEANED_TEXTS.map(([raw]) => [raw, plainNoticeText(raw)])).toEqual(CLEANED_TEXTS)
  expect(UNTOUCHED_TEXTS.map((text) => plainNoticeText(text))).toEqual(UNTOUCHED_TEXTS)
})
