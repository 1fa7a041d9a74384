import { MarkdownCoreFace } from '@quendal/rich-content/blocks/app-bindings/markdown'
import { CsvBlock } from '@quendal/rich-content/renderer/views/plain/data'
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'

const MEGABYTE = 'Sails,12\n'.repeat(120_000)

test.for([
  ['CSV', createElement(CsvBlock, { content: MEGABYTE, delimiter: ',' })],
  ['text', createElement(MarkdownCoreFace, { source: MEGABYTE, standsInFor: 'StandardLevel' })],
] as const)('of a megabyte of %s only the beginning is laid out until its view has come', ([, waiting]) => {
  const markup = renderToStaticMarkup(waiting)
  expect(markup).toContain('Sails,12\nSails,12')
  expect(markup.length).toBeLessThan(30_000)
})
