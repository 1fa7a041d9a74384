/*
 * Drives the color scheme follower with a fake media query and a themed element whose color would
 * take ten seconds to change. It checks that the class is written only on a real change, that the
 * new color applies at once, and that stopping leaves the last class in place.
 */
import { expect, onTestFinished, test } from 'vitest'
import { followColorScheme } from './color-scheme'

test('the class follows the system in one step, and only when it changes', () => {
  const root = document.createElement('div')
  const style = document.createElement('style')
  root.id = 'themed'
  style.textContent = '#themed { color: black; transition: color 10s } #themed.dark { color: white }'
  document.body.append(style, root)
  onTestFinished(() => [style, root].forEach((element) => void element.remove()))
  const query = Object.assign(new EventTarget(), { matches: false })
  const turn = (matches: boolean) => {
    query.matches = matches
    query.dispatchEvent(new Event('change'))
  }
  const changes: string[] = []
  const seen = new MutationObserver(() => {})
  seen.observe(root, { attributes: true, attributeFilter: ['class'] })
  const classes = () => {
    // An observer records a write even when the class stays the same, so an empty list means that
    // nothing was written.
    for (const _ of seen.takeRecords()) changes.push(root.className)
    return changes.splice(0)
  }

  const stop = followColorScheme(root, query as unknown as MediaQueryList)
  expect(classes()).toEqual([])
  // Reading the color settles the black style first. Otherwise a transition would have nothing to
  // start from, and the check for white would prove little.
  void getComputedStyle(root).color
  turn(true)
  expect(classes()).toEqual(['dark'])
  // A transition that went on would still be near black.
  expect(getComputedStyle(root).color).toBe('rgb(255, 255, 255)')
  turn(true)
  expect(classes()).toEqual([])
  stop()
  turn(false)
  expect({ classes: classes(), className: root.className }).toEqual({ classes: [], className: 'dark' })
})
