import { expect, test } from 'vitest'
import { type GroupCount, groupCountSentence } from './group-count-sentence'

test.for<[group: GroupCount, sentence: string]>([
  [{ rowsOnPage: 1, scope: 'all' }, '1 row'],
  [{ rowsOnPage: 12, scope: 'page' }, '12 rows'],
  [{ rowsOnPage: 12, scope: 'page', hasOtherPages: true }, 'more on other pages'],
  [{ rowsOnPage: 12, scope: 'loaded' }, ''],
  [{ rowsOnPage: 12, sourceCount: 40, scope: 'page' }, '12 of 40 rows on this page · the rest on other pages'],
  [{ rowsOnPage: 12, sourceCount: 1200, scope: 'all', rowNoun: 'company' }, '1,200 companies'],
])('%o reads "%s"', ([group, sentence]) => expect(groupCountSentence(group)).toBe(sentence))
