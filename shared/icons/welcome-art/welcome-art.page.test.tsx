import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { type WelcomeArtProps, welcomeArtWithTiles } from '.'

async function art(props: Partial<WelcomeArtProps>) {
  const { container } = await render(welcomeArtWithTiles({ style: { width: 600, height: 700 }, ...props }))
  const all = <Found extends HTMLElement>(selector: string) => [...container.querySelectorAll<Found>(selector)]
  return { container, all }
}

test('nine tiles on two rings circle the mark, which alone is announced', async () => {
  const { container, all } = await art({ title: 'My Orvek', line: 'Welcome', priority: true })
  const pictures = all<HTMLImageElement>('img')
  await Promise.all(pictures.map((picture) => picture.decode()))
  expect(pictures.map(({ alt }) => alt)).toEqual([...Array(9).fill(''), 'Quendal'])
  expect(pictures.at(-1)?.getAttribute('fetchpriority')).toBe('high')

  const corners = all('.art-tile').map(({ style }) =>
    [style.left, style.top].map((px) => Math.round(Number.parseFloat(px))),
  )
  expect(corners.slice(0, 5)).toEqual([
    [207, 92],
    [92, 207],
    [-23, 92],
    [92, -23],
    [342, 241],
  ])
  expect(container.textContent).toBe('My OrvekWelcome')
  expect(all('.art-orbit')[0]?.style.bottom).toBe('120px')
  expect(container.querySelector('style')).toBeNull()
})

test('the rings turn against each other, their tiles stay upright, and all comes to rest', async () => {
  const { container, all } = await art({})
  for (const animation of container.getAnimations({ subtree: true })) {
    animation.pause()
    animation.currentTime = 1000
  }
  expect(all('.art-spin').map((ring) => Math.sign(new DOMMatrix(getComputedStyle(ring).transform).b))).toEqual([-1, 1])
  expect(all('.art-tile').map((tile) => Math.round(tile.getBoundingClientRect().width))).toEqual(Array(9).fill(46))
  const ends = container.getAnimations({ subtree: true }).map(({ effect }) => effect?.getComputedTiming().endTime)
  expect(ends).not.toContain(Number.POSITIVE_INFINITY)
})

test('the compact form fits a band, with one ring and without words, and comes to rest', async () => {
  const { container, all } = await art({ compact: true, line: 'Only with a title', style: { width: 600, height: 208 } })
  // An endless animation cannot be finished, and throws.
  for (const animation of container.getAnimations({ subtree: true })) animation.finish()
  const [band, ...tiles] = all('.art, .art-tile').map((element) => element.getBoundingClientRect())
  expect(tiles.map(({ top, bottom }) => band && top >= band.top && bottom <= band.bottom)).toEqual(Array(4).fill(true))
  expect({ rings: all('.art-ring').length, words: all('.art-words').length }).toEqual({ rings: 1, words: 0 })
  expect(all('.art-orbit')[0]?.style.bottom).toBe('0px')
})
