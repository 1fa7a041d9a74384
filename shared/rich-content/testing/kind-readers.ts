import { findBrokenKindJson, findKindJsonValues, findKindObjects } from '@quendal/content-ir/kind-text/find-kinds'
import { kindTextMarkdown } from '@quendal/content-ir/kind-text/kind-text-markdown'
import { literalContexts } from '@quendal/content-ir/kind-text/literal-contexts'
import { buildIrEnvelope } from '@quendal/content-ir/parser'
import { codeWrapJsonSpans } from '@quendal/content-ir/text-surfaces/code-wrap'
import { inlineKindLabels } from '@quendal/content-ir/text-surfaces/inline-labels'
import { liftKindJsonSpans } from '@quendal/content-ir/text-surfaces/lift-spans'
import { summaryTitleOf } from '@quendal/content-ir/text-surfaces/summary-title'
import { hasKindKey } from '@quendal/rich-content/kind-json/key-forms'
import { isKindPayloadText, kindCodeRanges } from '@quendal/rich-content/kind-json/kind-signals'
import { findKindJsonSpans, normalizeKindJsonText } from '@quendal/rich-content/kind-json/kind-spans'
import { dictReprToJson, objectLiteralToJson } from '@quendal/rich-content/kind-json/object-texts'
import { classifyKindJsonStart, kindJsonProseCut, readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import { TEST_SCHEMAS } from './kind-texts'

const ALL_FORMS = { json5: true, markdown: true, escaped: true, python: true, smart: true, entity: true, js: true }
const LITERAL = { excludeLiteralContexts: true }

/** Everything that looks for kinds in a text from outside. */
export const KIND_READERS: Readonly<Record<string, (text: string) => unknown>> = {
  'whether it names a kind': (text) => [hasKindKey(text, ALL_FORMS), isKindPayloadText(text)],
  'how it starts': (text) => [classifyKindJsonStart(text, ALL_FORMS), kindJsonProseCut(text)],
  'the kind that it names': (text) => readKindFromText(text, ALL_FORMS),
  'the code that hides kinds': (text) => [kindCodeRanges(text), literalContexts(text)],
  'its kinds in all notations': (text) => findKindJsonSpans(text, { families: 'all' }),
  'its kinds in plain JSON': normalizeKindJsonText,
  'its object literals': (text) => [objectLiteralToJson(text), dictReprToJson(text)],
  'its whole kinds': (text) => [findKindObjects(text), findKindJsonValues(text, LITERAL)],
  'its broken kinds': (text) => findBrokenKindJson(text, LITERAL),
  'its readable markdown': kindTextMarkdown,
  'its kinds on one line': (text) => [inlineKindLabels(text), summaryTitleOf(text)],
  'its kinds ready to be drawn': (text) => codeWrapJsonSpans(liftKindJsonSpans(text)),
  'its envelope': (text) => buildIrEnvelope(text, { schemas: TEST_SCHEMAS }),
  'the envelope of a list with it': (text) =>
    buildIrEnvelope(`{"__kind":"plan","title":"a","data":[${text}`, { schemas: TEST_SCHEMAS }),
}
