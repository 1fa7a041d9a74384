/*
 * Checks how `portalLook` turns a stored style into names, colour variables and links. The cases
 * pass loose input, such as padded text, short hex and unknown names, and compare the result.
 * Colours are checked for the light and the dark page apart, because the two sets are built
 * separately.
 */
import { expect, test } from 'vitest'
import { portalLook } from './portal-look'

test('without a style there is a name, and the page’s own colours', () => {
  expect([portalLook(null, ' '), portalLook({}, ' Northwind Traders ').abbreviation]).toEqual([
    {
      name: 'Client portal',
      abbreviation: 'CP',
      welcome: null,
      description: null,
      logoUrl: null,
      coverUrl: null,
      bandClass: null,
      tintClass: null,
      monogramClass: 'bg-primary text-primary-foreground',
      primaryVars: null,
      darkVars: null,
      footerLinks: [],
    },
    'NT',
  ])
})

// Each row holds a style and the variables expected on a light and on a dark page. Null means that
// the whole set must be null, while `{}` only asks that there is one. Teal greys slot 2 because
// its hue lies nearest to 176, the second entry of `CHART_HUES`.
test.for<[string, object, object | null, object | null]>([
  [
    'a named accent',
    { accent: 'slate' },
    { '--primary': '215 19% 35%', '--primary-foreground': '0 0% 100%', '--color-primary': 'hsl(215 19% 35%)' },
    { '--primary': '215 19% 43%', '--primary-ink': '215 19% 70%' },
  ],
  [
    'an accent that a chart has too',
    { accent: 'teal' },
    { '--chart-2': 'var(--orvek-chip-slate)' },
    { '--chart-2': 'var(--orvek-chip-slate)' },
  ],
  ['a colour', { accent: ' FD0 ' }, { '--primary': '52 100% 50%', '--primary-foreground': '240 10% 10%' }, {}],
  ['no accent', { accent: 'constructor', background: 'red' }, null, null],
  [
    'a second colour and an invalid ground',
    { accent_secondary: '#475569', background: '#12345' },
    {
      '--secondary': '215 19% 35%',
      '--secondary-foreground': '0 0% 100%',
      '--color-secondary': 'hsl(215 19% 35%)',
      '--color-secondary-foreground': 'hsl(0 0% 100%)',
    },
    { '--secondary': '215 19% 43%' },
  ],
  [
    'a ground, which a dark page does without',
    { background: '#FFF' },
    { '--background': '0 0% 100%', '--color-background': 'hsl(0 0% 100%)' },
    null,
  ],
])('the colours of %s', ([, style, light, dark]) => {
  const { primaryVars, darkVars } = portalLook({ ...style })
  // Only the listed variables are compared, so a row can leave out others that the same accent
  // sets, such as `--primary-ink`.
  if (light) expect(primaryVars).toMatchObject(light)
  else expect(primaryVars).toBeNull()
  if (dark) expect(darkVars).toMatchObject(dark)
  else expect(darkVars).toBeNull()
})

test('pictures and links lead only to safe places', () => {
  const look = portalLook({
    logo_url: 'HTTPS://northwind.example/logo.png',
    cover_url: 'http://northwind.example/cover.png',
    footer_links: [
      { label: ' Blog ', url: ' https://blog.example ' },
      { label: 'Write', url: 'MailTo:a@northwind.example' },
      { label: 'Two', url: 'mailto:a@b.example,c@d.example' },
      { label: 'Call', url: 'tel:(415) 555-0132' },
      { label: 'Run', url: 'javascript:alert(1)' },
      { label: ' ', url: 'https://blog.example' },
      { url: 'https://blog.example' },
      'https://blog.example',
    ],
  })
  expect([look.logoUrl, look.coverUrl]).toEqual(['HTTPS://northwind.example/logo.png', null])
  expect(look.footerLinks).toEqual([
    { label: 'Blog', href: 'https://blog.example', external: true },
    { label: 'Write', href: 'MailTo:a@northwind.example', external: false },
    { label: 'Call', href: 'tel:+14155550132', external: false },
  ])
})
