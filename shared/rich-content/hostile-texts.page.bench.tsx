import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { canSaveAsContact } from './app-bindings/contacts'
import { findCodeRanges, openInlineCodeStart } from './code-ranges'
import { wrapBareTex } from './source/bare-tex'
import { guardMarkdownDelimiters } from './source/delimiter-guard'
import { inlineReferenceLinks, readLinkDefinitions } from './source/link-definitions'
import { splitAtPageBreaks } from './source/page-breaks'
import { findNextTableStart, findTrailingTableStart } from './source/pipe-tables'
import { markdownToPlainText } from './source/plain-text'
import { scanContentSource } from './source/scanner'
import { spliceSource } from './source/splice'
import { toggleTaskInSource } from './tasks/toggle-task'
import { HOSTILE_RUNS } from './testing/hostile-runs'
import { KIND_READERS } from './testing/kind-readers'
import { KIND_RUNS } from './testing/kind-runs'
import { splitThinking, stripThinking } from './thinking'

const DEFINITIONS = readLinkDefinitions('[a]: b')

benchmarkReaders(
  'Source texts',
  {
    'the code of a text': (text) => [findCodeRanges(text), openInlineCodeStart(text)],
    'its thinking': (text) => [splitThinking(text), stripThinking(text)],
    'its cuts': (text) => scanContentSource(text),
    'its cuts while it arrives': (text) => scanContentSource(text, { streaming: true }),
    // In an open comment no table starts, so all lines are asked.
    'its tables': (text) => {
      const lines = `<!--\n${text}`.split('\n')
      return [findNextTableStart(lines), findTrailingTableStart(lines)]
    },
    'its references and breaks': (text) => [
      readLinkDefinitions(text),
      inlineReferenceLinks(text, DEFINITIONS),
      splitAtPageBreaks(text),
    ],
    'its runaway signs and bare TeX': (text) => [guardMarkdownDelimiters(text), wrapBareTex(text)],
    'its plain text': (text) => [markdownToPlainText(text), markdownToPlainText(text, { document: true })],
    'whether it names a contact': canSaveAsContact,
    'a task in it': (text) => toggleTaskInSource(text, { text: 'a', index: 0, checked: true }),
    'an edit of its end': (text) => {
      const end = text.length
      return spliceSource(text, [{ start: end, end, text: '\n\nb' }], { requireIntegrity: false })
    },
  },
  HOSTILE_RUNS,
)

benchmarkReaders('Kinds in texts', KIND_READERS, KIND_RUNS)
