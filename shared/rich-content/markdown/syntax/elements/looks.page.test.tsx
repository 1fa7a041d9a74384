import { accessibilityProblems } from '@quendal/testing/accessibility'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { MarkdownCore, preloadMarkdownCore } from '../../markdown-core'
import { BG_COLORS, FG_COLORS } from '../looks'

const PAIRS = Object.keys(FG_COLORS)
  .flatMap((color) => ['', ...Object.keys(BG_COLORS)].map((bg) => `:span[${color} on ${bg}]{color=${color} bg=${bg}}`))
  .join(' ')

test.for(['light', 'dark'])('every colour can be read on every other in %s', async (theme) => {
  document.documentElement.className = theme
  await preloadMarkdownCore()
  const { container } = await render(
    <div className="bg-background text-foreground">
      <MarkdownCore preset="chat" withoutHost>
        {PAIRS}
      </MarkdownCore>
    </div>,
  )
  await expect.poll(() => container.querySelectorAll('[data-color]').length).toBeGreaterThan(200)
  expect(await accessibilityProblems(container)).toEqual([])
  document.documentElement.removeAttribute('class')
})
