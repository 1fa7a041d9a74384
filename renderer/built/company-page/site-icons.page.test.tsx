import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { kindIcon, sectionIcon } from '../site-data/site-record/section-words'
import { siteIcon } from './site-icons'

test('the icons that stand beside sections and items are there at once, without the icon set', async () => {
  const sections = ['/resources', '/tools', '/portal/billing', '/portal/support', '/workspace/inbox', '/workspace/docs']
  const kinds = ['form', 'booking', 'applet', 'dashboard', 'link', 'portal', 'file']
  const names = [...sections.map(sectionIcon), ...kinds.map(kindIcon)]
  const { container } = await render(
    names.map((name) => {
      const Icon = siteIcon(name)
      return Icon && <Icon key={name} />
    }),
  )
  expect(names.filter((name) => !container.querySelector(`.glyph-${name}`))).toEqual([])
})

test('a name that is none has no icon, and one that the set lacks keeps its place', async () => {
  expect(['<img>', 'ArrowRight', ''].map(siteIcon)).toEqual([undefined, undefined, undefined])
  const Icon = siteIcon('no-such-thing')
  const { container } = await render(Icon ? <Icon size={20} /> : null)
  expect(container.querySelector('svg')?.getAttribute('width')).toBe('20')
  expect(siteIcon('no-such-thing')).toBe(Icon)
})
