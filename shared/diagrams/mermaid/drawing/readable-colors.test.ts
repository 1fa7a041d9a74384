import mermaid from 'mermaid'
import { expect, test } from 'vitest'
import { withReadableColors } from './readable-colors'

test('words on coloured areas can be read, whatever the colours', async () => {
  const { svg } = await mermaid.render(
    'drawing',
    `sequenceDiagram
    box Purple Alice and John
    participant A
    participant J
    end
    box rgba(0, 0, 80, 0.1) Pale
    participant B
    end
    rect rgb(0, 0, 80)
    A->>J: Hello
    end`,
  )
  const areas = withReadableColors(svg, 'default').match(/<rect class="rect"[^>]*>/g) ?? []
  const looks = areas.map((area) => [/ fill="([^"]+)"/.exec(area)?.[1], area.includes('fill-opacity="0.2"')])
  expect(looks).toEqual([
    ['Purple', true],
    ['rgba(0, 0, 80, 0.1)', false],
    ['rgb(0, 0, 80)', true],
  ])
})

test('streams are seen on a dark page too', async () => {
  const { svg } = await mermaid.render('drawing', 'sankey-beta\nTea,Cups,10')
  const blendingIn = (theme: string) => /mix-blend-mode:(\w+)/.exec(withReadableColors(svg, theme))?.[1]
  expect(['default', 'dark'].map(blendingIn)).toEqual(['multiply', 'screen'])
})
