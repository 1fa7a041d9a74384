import { writtenElements } from '@quendal/rich-content/testing/elements'
import { beforeAll, expect, test } from 'vitest'
import { urlTransformFor } from '../address-rules'
import { rawHtml, rawHtmlEngine } from '../late-engines/raw-html/raw-html-engine'
import { parseMarkdownCached, processorFor } from '../parse-markdown'
import { gfmSyntax } from '../syntax-extensions'
import { regionSlots } from './region-slots'
import { scrubScriptsAndHandlers } from './scrub-scripts-and-handlers'

beforeAll(() => rawHtmlEngine.load())

const read = (text: string, ...[markdownSteps, htmlSteps]: Parameters<typeof processorFor>[0]['htmlSteps'][]) => {
  const processor = processorFor({ markdownSteps: markdownSteps ?? [], htmlSteps: htmlSteps ?? [] })
  const urlTransform = urlTransformFor({ dataImages: false, personWords: false })
  return writtenElements(parseMarkdownCached(processor, urlTransform, text)).replaceAll('\n', '')
}

test('a text has places for blocks that others draw', () => {
  const steps = [[gfmSyntax, { singleTilde: false }], regionSlots] satisfies Parameters<typeof read>[1]
  expect(read('ORVEKREGIONSLOT12X\n\n> ORVEKREGIONSLOT3X\n\nIn ORVEKREGIONSLOT4X words', steps)).toBe(
    '<orvek-region-slot dataSlot="12"></orvek-region-slot><blockquote><orvek-region-slot dataSlot="3"></orvek-region-slot></blockquote><p>In ORVEKREGIONSLOT4X words</p>',
  )
  expect(read('| a |\n|---|', steps)).toBe('<p>| a ||---|</p>')
})

test('HTML that is left whole runs nothing', () => {
  const text = '<form onsubmit="x()"><script>y()</script><input name="a"></form>'
  expect(read(text, [], [[rawHtml, 'whole'], scrubScriptsAndHandlers])).toBe('<form><input name="a"></input></form>')
})
