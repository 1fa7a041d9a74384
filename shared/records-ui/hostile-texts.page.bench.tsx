import { entityRefFromHref } from '@quendal/records/entity-refs'
import { parseChartSource } from '@quendal/rich-content/figures/chart-spec'
import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { refusalOf } from './refusals'
import { guessColumnType, keepsItsDigits, readTableCandidates } from './table-candidates'
import { valueFromTypedText } from './typed-values'
import { fieldValueText, jsonValueOf } from './values'

const typed = (more: object) => (text: string) => valueFromTypedText({ id: 'f', key: 'f', ...more }, text)

benchmarkReaders('Rows in texts', { 'the rows in a text': readTableCandidates }, [
  'a: ',
  '**',
  '- a\n',
  '- a: b\n',
  '  - a\n',
  '|a|\n|-|\n',
  '```csv\n',
  'a: b\n',
  'a,b\n',
  'a\tb\n',
  '{"a":[',
])

benchmarkReaders('Records', {
  'the kind of a column': (text) => guessColumnType([text]),
  // More zeros than any number has.
  'the digits that a number keeps': (text) => keepsItsDigits(`1${text.replace(/./gs, '0')}x`),
  'a refusal': (text) => refusalOf({ code: 'internal', message: text, hint: text }),
  "the page's own refusal": (text) => refusalOf({ code: 'internal', message: text, ours: true }),
  'a formatted text': (text) => fieldValueText({ type: 'text', format: 'rich_text' }, text),
  'a JSON value': (text) => jsonValueOf(text),
  'a chart': (text) => parseChartSource(`{"data":[${text}`),
  'a link': (text) => entityRefFromHref(`/${text}`, () => true),
  'a typed number': typed({ type: 'range' }),
  'a typed date': typed({ type: 'range', config: { kind: 'datetime' } }),
  'a typed length of time': typed({ type: 'range', format: 'duration' }),
  'a typed address': typed({ type: 'text', format: 'email' }),
  'a typed link': typed({ type: 'text', format: 'url' }),
})
