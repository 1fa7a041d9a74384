import { heardConsole } from '@quendal/kit/testing/console'
import type { ReactElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { createGlyph } from '../glyphs'
import type { IconComponent } from '../icon-component'
import { hasSetIcon, loadSetIcon } from '../icon-set'
import { createIconResolver, type IconResolverOptions, normalizeIconName, registerSvgIcons } from '.'

const glyph = (name: string) => createGlyph(name, [])

const resolver = (options: Partial<IconResolverOptions> = {}) =>
  createIconResolver({
    staticMap: { Star: glyph('star') },
    fallbackZap: glyph('zap'),
    loadSetIcon,
    hasSetIcon,
    ...options,
  })

const nameIn = (markup: string) => /glyph-([\w-]+)/.exec(markup)?.[1]

async function draw(element: ReactElement) {
  const screen = await render(element)
  return { ...screen, name: () => nameIn(screen.container.innerHTML), icon: () => screen.container.firstElementChild }
}

test('only kebab-case names are rewritten', () => {
  expect(['arrow-right', 'rotate-3d', 'bot', 'arrow_right', 'FcGoogle', 'svg:a-b', 7].map(normalizeIconName)).toEqual([
    'ArrowRight',
    'Rotate3d',
    'Bot',
    'arrow_right',
    'FcGoogle',
    'svg:a-b',
    '',
  ])
})

test.for([
  [{ iconName: 'star' }, 'star'],
  [{ iconName: 'bot' }, 'agents'],
  [{}, 'zap'],
  [{ fallbackIcon: 'Star' }, 'star'],
  [{ fallbackIcon: 'toString' }, 'zap'],
] as const)('%j draws %s without a load', async ([props, name]) => {
  const load = vi.fn(loadSetIcon)
  const { IconResolver } = resolver({ loadSetIcon: load })
  expect((await draw(<IconResolver {...props} />)).name()).toBe(name)
  expect(load).not.toHaveBeenCalled()
})

test.for([
  ['AlertCircle', 'circle-alert', ''],
  ['grid-2x2', 'grid-2x2', '2'],
  ['tally-1', 'tally-1', '3'],
])(
  'the set draws %s as the glyph %s with its air, and at once for the next resolver',
  async ([iconName, name, air]) => {
    const { IconResolver } = resolver()
    const drawn = await draw(<IconResolver iconName={iconName} />)
    await expect.poll(drawn.name).toBe(name)
    expect(drawn.icon()).toHaveClass('glyph', 'h-4')
    expect(getComputedStyle(drawn.icon() ?? document.body).getPropertyValue('--orvek-glyph-air-l')).toBe(air)
    expect(nameIn(renderToStaticMarkup(resolver().renderIcon(iconName)))).toBe(name)
    expect(document.querySelectorAll('style[data-orvek-glyph-ink=rest]')).toHaveLength(1)
  },
)

test('the old icon stays while a new name loads, and a load that is overtaken changes nothing', async () => {
  const loads = { Slow: Promise.withResolvers<IconComponent>(), Quick: Promise.withResolvers<IconComponent>() }
  const { IconResolver } = resolver({ loadSetIcon: (name) => loads[name as keyof typeof loads].promise })
  const drawn = await draw(<IconResolver iconName="Star" />)
  await drawn.rerender(<IconResolver iconName="Slow" />)
  await drawn.rerender(<IconResolver iconName="Quick" />)
  loads.Slow.resolve(glyph('slow'))
  await expect.poll(() => resolver().isIconRegisteredSync('Slow')).toBe(true)
  expect(drawn.name()).toBe('star')
  loads.Quick.resolve(glyph('quick'))
  await expect.poll(drawn.name).toBe('quick')
})

test.for([
  ['constructor', loadSetIcon, []],
  ['toString', loadSetIcon, []],
  ['Broken', () => Promise.reject(new Error('No set')), ['Failed to load icon: Broken']],
] as const)('%s ends as the fallback', async ([name, load, warnings]) => {
  const heard = heardConsole()
  const { IconResolver } = resolver({ loadSetIcon: load })
  const drawn = await draw(<IconResolver iconName="Star" />)
  await drawn.rerender(<IconResolver iconName={name} />)
  await expect.poll(drawn.name).toBe('zap')
  expect(heard.warn).toEqual(warnings)
})

test('a mark is loaded on demand, by a component that stays the same', async () => {
  const { getIconComponent } = resolver()
  const Mark = getIconComponent('FcCalendar')
  const drawn = await draw(<Mark size={20} />)
  await expect.poll(() => drawn.icon()?.getAttribute('viewBox')).toBe('0 0 48 48')
  expect(drawn.icon()).toHaveAttribute('width', '20')
  expect(getIconComponent('FcCalendar')).toBe(Mark)
})

test('a late static name is withheld from a server only', async () => {
  const { IconResolver } = resolver({ lateStaticNames: new Set(['Star']) })
  const icon = <IconResolver iconName="Star" />
  expect({ server: nameIn(renderToStaticMarkup(icon)), page: (await draw(icon)).name() }).toEqual({
    server: 'zap',
    page: 'star',
  })
})

test.for([
  [{}, 'h-4 w-4', null],
  [{ color: 'Blue', size: 3.5 }, 'h-3.5 w-3.5 text-blue-600 dark:text-blue-400', null],
  [{ color: 'toString' }, 'h-4 w-4 text-gray-600 dark:text-gray-400', null],
  [{ color: 'white' }, 'h-4 w-4 text-gray-600 dark:text-gray-400', null],
  [{ color: '#f00', size: 9, className: 'mt-1' }, 'mt-1', 'width: 2.25rem; height: 2.25rem; color: rgb(255, 0, 0);'],
] as const)('DynamicIcon with %j', async ([props, classes, style]) => {
  const { DynamicIcon } = resolver()
  const icon = (await draw(<DynamicIcon name="Star" {...props} />)).icon()
  const drawn = { classes: icon?.getAttribute('class'), style: icon?.getAttribute('style') }
  expect(drawn).toEqual({ classes: `glyph-star ${classes}`, style })
})

test('a registered image is drawn and offered under one name', async () => {
  const source = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>'
  registerSvgIcons({ 'svg:/logo': 'replaced', logo: source, empty: '' })
  const icons = resolver({ staticMap: { Zoo: glyph('zoo'), aLarge: glyph('a') } })
  expect((await draw(<icons.IconResolver iconName="svg:logo" />)).icon()).toHaveAttribute('src', source)
  expect(icons.isIconRegisteredSync('svg:logo')).toBe(false)
  expect(await icons.isRegisteredOrSetIconName('svg:logo')).toBe(true)
  expect(icons.getCuratedIconIdsForPicker().filter((name) => !/^(F[ac]|Bot)/.test(name))).toEqual([
    'aLarge',
    'svg:logo',
    'Zoo',
  ])
})

test('whether a name can be drawn is unknown, not false, while the set cannot load', async () => {
  const asking = (failure: Error) =>
    resolver({ hasSetIcon: () => Promise.reject(failure) }).isRegisteredOrSetIconName('Unasked')
  await expect(asking(new TypeError('Importing a module script failed.'))).rejects.toThrow()
  expect(await asking(new Error('Bug'))).toBe(false)
})
