import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { canSaveAsContact } from './blocks/app-bindings/contacts'
import { artifactTagsToFences } from './copy/artifact-fences'
import { markdownToReadableText } from './copy/readable-text'
import { normalizeProseMarkdown } from './markdown/prose-normaliser/normalize-prose-markdown'
import { toggleTaskInSource } from './markdown/tasks/toggle-task'
import { wrapBareTex } from './source/bare-tex'
import { fenceLineRoles, findCodeRanges, openInlineCodeStart } from './source/code-ranges'
import { guardMarkdownDelimiters } from './source/delimiter-guard'
import { parseSoleFence, unwrapInlineCodeSpans } from './source/fenced-texts'
import { inlineReferenceLinks, readLinkDefinitions } from './source/link-definitions'
import { splitAtPageBreaks } from './source/page-breaks'
import { findNextTableStart, findTrailingTableStart } from './source/pipe-tables'
import { markdownToPlainText } from './source/plain-text'
import { scanContentSource } from './source/scanner'
import { spliceSource } from './source/splice'
import { repairStreamingMarkdown } from './source/streaming-repair/repair-streaming-markdown'
import { findTemplateVariables } from './source/template-variables'
import { splitThinking, stripThinking } from './source/thinking'
import { readMarkdown } from './testing/elements'
import { HOSTILE_RUNS } from './testing/hostile-runs'
import { KIND_READERS } from './testing/kind-readers'
import { KIND_RUNS } from './testing/kind-runs'

const DEFINITIONS = readLinkDefinitions('[a]: b')

benchmarkReaders(
  'Source texts',
  {
    'the code of a text': (text) => [findCodeRanges(text), openInlineCodeStart(text)],
    'its thinking': (text) => [splitThinking(text), stripThinking(text)],
    'its cuts': (text) => scanContentSource(text),
    'its cuts while it arrives': (text) => scanContentSource(text, { streaming: true }),
    // No table starts in an open comment, so every line is looked at.
    'its tables': (text) => {
      const lines = `<!--\n${text}`.split('\n')
      return [findNextTableStart(lines), findTrailingTableStart(lines)]
    },
    'its references and breaks': (text) => [
      readLinkDefinitions(text),
      inlineReferenceLinks(text, DEFINITIONS),
      splitAtPageBreaks(text),
    ],
    'its fences, variables and artifacts': (text) => [
      fenceLineRoles(text),
      parseSoleFence(text, { allowUnclosed: true }),
      unwrapInlineCodeSpans(text),
      findTemplateVariables(text),
      artifactTagsToFences(text),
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

benchmarkReaders(
  'Markdown',
  {
    'what shows of it while it arrives': repairStreamingMarkdown,
    'its repaired prose': normalizeProseMarkdown,
    'its elements': (text) => readMarkdown(text),
    'its copied text': markdownToReadableText,
  },
  [
    ':::',
    '==',
    '^',
    '~',
    '$$',
    '$a$ ',
    '\\(',
    '[[',
    '{{',
    '<b>',
    '> [!note]\n\n',
    '- [ ] a\n',
    '- a\n  - b\n',
    '![a](',
    '**a ',
    '\\[',
  ],
)

benchmarkReaders('Kinds in texts', KIND_READERS, KIND_RUNS)
