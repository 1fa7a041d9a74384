import { expect, test } from 'vitest'
import { mathToSvg } from '../typeset-batch'

test('letters from rarer pieces of the font are drawn in a page', async () => {
  const drawn = await mathToSvg('\\text{é} \\mathbb{R} \\mathfrak{g} \\ce{A <=> B}', false)
  expect(drawn.match(/data-c="[^"]*"(?= d="[^"]+")/g)).toEqual(
    ['E9', '211D', '1D524', '41', 'E408', '42'].map((code) => `data-c="${code}"`),
  )
})
