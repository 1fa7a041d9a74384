/*
 * Tries the checks that stored markup goes through before it is drawn: addresses of links,
 * addresses and sets of images, then whole elements with their props and styles. An unfit prop is
 * left out quietly, whereas an unfit tag throws.
 */
import { expect, test, vi } from 'vitest'
import { isSafeAddress, safeStoredElementProps, storedImageAddressOk, storedImageSetOk } from '.'

// Browsers read a backslash as a slash and skip tabs and line breaks in an address, so
// `/\t/evil.example` would lead to another host although it looks like a path. The last row is an
// object, refused even though its text would be a good address.
test.for([
  ['https://northwind.example/a', true],
  ['HTTP://northwind.example', true],
  ['mailto:ada@northwind.example', true],
  ['tel:+1555', true],
  ['/about', true],
  ['/', true],
  ['#hours', true],
  ['?page=2', true],
  ['//evil.example', false],
  ['/\\evil.example', false],
  ['/\t/evil.example', false],
  ['javascript:alert(1)', false],
  ['java\nscript:alert(1)', false],
  [' https://northwind.example', false],
  ['about', false],
  ['data:text/html,x', false],
  [{ toString: (): string => '/about' }, false],
] as const)('a link to %j: %s', ([address, safe]) => {
  expect(isSafeAddress(address)).toBe(safe)
})

// Images are held to stricter rules than links: plain `http:` is refused, and of the `data:`
// addresses here only the image passes.
test.for([
  ['https://northwind.example/a b.png', true],
  ['/logo.png', true],
  ['data:image/svg+xml;utf8,<svg xmlns="x">', true],
  ['http://northwind.example/a.png', false],
  ['//evil.example/a.png', false],
  ['/\\evil.example/a.png', false],
  ['/\n/evil.example/a.png', false],
  ['data:text/html,x', false],
  ['blob:x', false],
] as const)('an image from %j: %s', ([address, ok]) => {
  expect(storedImageAddressOk(address)).toBe(ok)
})

// One bad address spoils the whole set. Commas do not simply divide it, since a `data:` address
// holds one itself and so can a descriptor in brackets. A set that names no image fails too.
test.for([
  ['/a.png', true],
  ['/a.png 1x, https://northwind.example/b.png 2x', true],
  ['data:image/png;base64,AA== 1x, /b.png 2x,', true],
  ['/a.png, http://evil.example/b.png 2x', false],
  ['/a.png 1x,http://evil.example/b.png 2x', false],
  ['/a.png (a,b), //evil.example/b.png', false],
  [' , ', false],
] as const)('images from %j: %s', ([set, ok]) => {
  expect(storedImageSetOk(set)).toBe(ok)
})

test('an element keeps what is safe', () => {
  const kept = {
    className: 'a',
    href: '/about',
    'aria-label': 'About',
    'data-note': '1',
    hidden: true,
    src: null,
  }
  const dropped = {
    onClick: () => 1,
    onclick: 'alert(1)',
    dangerouslySetInnerHTML: { __html: '<b>' },
    innerHTML: '<b>',
    srcDoc: '<b>',
    title: {},
    cite: 'javascript:x',
    'data-orvek-primitive': 'island',
    'data-site-sign-in': '',
    'data-Note': '1',
    constructor: 'x',
  }
  // Both groups go in together, so what is dropped must not take a kept prop with it.
  expect(safeStoredElementProps('a', { ...kept, ...dropped })).toEqual(kept)
})

test('a drawing loads what a picture may', () => {
  // On the SVG `image` tag `href` is the address of a picture, so `mailto:`, which a link may
  // have, is refused.
  const hrefOf = (href: string) => safeStoredElementProps('image', { href }).href
  expect(['#a', '/a.png', 'http://localhost/', 'mailto:a@b.example'].map(hrefOf)).toEqual([
    '#a',
    '/a.png',
    undefined,
    undefined,
  ])
})

test('no picture takes the place of a function of the document', () => {
  // Browsers make a named `img` a property of the document, where it would hide a function such as
  // `createElement`. The stub supplies that one function, so the name is taken while `logo` is
  // free.
  vi.stubGlobal('document', { createElement() {} })
  const named = { name: 'createElement', id: 'createElement' }
  expect(safeStoredElementProps('img', { ...named, src: '/a.png' })).toEqual({ src: '/a.png' })
  expect(safeStoredElementProps('img', { id: 'logo' })).toEqual({ id: 'logo' })
  // An `input` is not reachable through the document by its name, so it keeps both props.
  expect(safeStoredElementProps('input', named)).toEqual(named)
  vi.unstubAllGlobals()
})

test('a style keeps what neither loads nor runs anything', () => {
  // Beside plain loading calls there are disguised ones: capitals, a CSS escape inside `url`, a
  // space before the bracket. The computed `__proto__` key makes a property of that name, where a
  // plain one would set the prototype.
  const style = {
    width: 12,
    color: 'var(--ink)',
    top: Number.NaN,
    background: 'URL(https://evil.example)',
    maskImage: 'image-set("https://evil.example" 1x)',
    cursor: 'u\\72l(https://evil.example)',
    content: 'a;position:fixed',
    ['__proto__']: 'red',
    behavior: 'expression (alert(1))',
  }
  expect(safeStoredElementProps('p', { style }).style).toEqual({ width: 12, color: 'var(--ink)' })
  expect(safeStoredElementProps('p', { style: ['red'] })).toEqual({})
})

// Tags are compared as written, so `A` throws although `a` can be drawn.
test.for(['script', 'iframe', 'iFrame', 'form', 'portal', 'A', 'p onload', '', 'constructor'])('<%s>', (tag) => {
  const draw = () => safeStoredElementProps(tag, {})
  if (tag === 'constructor') expect(draw()).toEqual({})
  else expect(draw).toThrow(`<${tag}> cannot be drawn on a company page`)
})
