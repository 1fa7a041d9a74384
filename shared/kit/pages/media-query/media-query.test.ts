import { type Context, createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test } from 'vitest'
import { globalSlot } from '../../values/global-slot'
import { useIsMobile, viewportHintValue } from '.'

test('outside the browser the hint says whether the viewport is a phone', () => {
  const Hint = globalSlot<Context<boolean>>('@quendal/kit/media-query#viewport-hint', () => expect.unreachable())
  const reader = createElement(() => String(useIsMobile()))
  expect(renderToString(reader)).toBe('false')
  expect(renderToString(createElement(Hint, { value: true }, reader))).toBe('true')
})

test('the hint value holds whole numbers', () => {
  expect(viewportHintValue(390.4, 843.6, 'x')).toBe(encodeURIComponent('{"w":390,"a":844,"c":"x"}'))
})
