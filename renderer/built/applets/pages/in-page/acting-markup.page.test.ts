/*
 * Lets the browser's own parser judge what `inert` and `inertWithoutElements` make of texts that
 * hold markup. Several checks run twice: the raw text must first break out of its row or act,
 * which shows that the case proves something, and the told text must then do neither. Others hold
 * that plain texts come back unchanged, and that taking out the joiners, or calling
 * `textsAsWritten`, gives back what was written. It needs a real engine, for parsing as well as
 * for computed styles and heights.
 */
import { JOINERS } from '@quendal/kit/unseen-text'
import { array, assert, constantFrom, property } from 'fast-check'
import { expect, test } from 'vitest'
import { textsAsWritten } from '../bridge/texts-as-written'
import { inert, inertWithoutElements } from '../testing/inert'

/** How pages write rows, each with what a press on it does. */
const WAYS: readonly ((text: string) => string)[] = [
  (text) => `<li data-row><span>${text}</span></li>`,
  (text) => `<div data-row>${text}</div>`,
  (text) => `<button data-row>${text}</button>`,
  (text) => `<tr><td data-row>${text}</td></tr>`,
]
/**
 * The rows stand one behind another in a single document, so what one text leaves open can reach
 * the rows after it.
 */
const pageOf = (write: (text: string) => string, texts: readonly string[]) => {
  const rows = texts.map(write).join('')
  // The parser drops rows and cells that stand outside a table, so the way that begins with one
  // gets a table around it. Writing an empty text is enough to tell which way it is.
  return new DOMParser().parseFromString(write('').startsWith('<tr') ? `<table>${rows}</table>` : rows, 'text/html')
}
/** What the last of these rows stands in. */
const around = (texts: readonly string[]) =>
  WAYS.flatMap((write) => {
    const last = [...pageOf(write, texts).querySelectorAll('[data-row]')].at(-1)
    // The search begins at the parent, because `closest` on the row would find the row itself. An
    // empty list adds nothing to the result, so only the ways in which the last row lies within
    // another row or a link are left.
    return last?.parentElement?.closest('[data-row], a') ?? []
  })

test.for([
  'Eve<table>',
  'Eve<marquee>',
  'Eve<ul>',
  'Eve<div>',
  'Eve<div>a<div>b</div>',
  'Eve<a href="https://eve.example">',
  'Eve<math><mi><b></mi></math><svg><foreignObject><b></foreignObject></svg>',
  'Eve<!----><ul title="',
  '<td><ul>Eve<tr>',
])('a row ends where its page ends it, whatever its text leaves open: %s', (text) => {
  // One way that lets the last row in is enough. The middle text closes a quote left open before
  // it: with the unfinished `title="`, the markup up to there becomes the title, the list opens,
  // and Bob's item lands in that list within Eve's row.
  expect(around([text, '">', 'Bob'])).not.toEqual([])
  const told = inert([{ name: text }])
  expect(around([String(told[0]?.name), '">', 'Bob'])).toEqual([])
  // Joiners are only put in: nothing of the text is dropped or escaped.
  expect(told[0]?.name.replaceAll(JOINERS, '')).toBe(text)
})

test.for([
  ['ol', 'li'],
  ['main', 'div'],
])('nor does a text end the <%s> by whose order a page finds the row that was pressed', ([list = '', row = '']) => {
  const placeOfLast = (name: string) => {
    const rows = ['Ann', name, 'Bob'].map((one) => `<${row}>${one}</${row}>`).join('')
    const page = new DOMParser().parseFromString(`<${list}>${rows}</${list}>`, 'text/html')
    const last = [...page.querySelectorAll(row)].at(-1)
    return [...(last?.parentElement?.children ?? [])].indexOf(last as Element)
  }
  const name = `Eve</${list}>`
  // Raw, the end tag closes the list within the second row, so Bob's row lands beside the list in
  // the body, at index 1. Told, it stays the third of its siblings, at index 2.
  expect([name, inert(name)].map(placeOfLast)).toEqual([1, 2])
})

test('nor does a first name say where the last one lies', () => {
  const names = ['<b', 'style=position:fixed>Eve']
  // The writer ignores its argument and gets a list of one, so both names are written once, side
  // by side. Together they make one styled element, which neither does alone.
  const placed = (texts: readonly string[]) => pageOf(() => texts.join(' '), ['']).querySelector('[style]')
  expect(placed(names)).not.toBeNull()
  expect(placed(inert(names))).toBeNull()
})

/** What a press, a key or a library could find in these elements. */
const ACTING = 'button:not([data-row]), dialog, form, iframe, input, label, object, select, textarea'
/**
 * Gives a name for each thing that acts, so an empty list means that the markup does nothing.
 */
const actingIn = (markup: string) => {
  const page = Object.assign(document.createElement('main'), { innerHTML: `${markup}<p data-next>Bob</p>` })
  const [next] = page.querySelectorAll('[data-next]')
  // The next row counts as harmed when it is gone, swallowed by an open quote or comment, and also
  // when it lies within a row or a link.
  return [
    ...(next && !next.closest('[data-row], a') ? [] : ['the next row']),
    ...Array.from(page.querySelectorAll(ACTING), ({ localName }) => localName),
    ...Array.from(page.querySelectorAll<HTMLElement>('*')).flatMap(({ attributes, style }) => [
      ...(style?.position ? ['its place'] : []),
      ...Array.from(attributes).flatMap(({ name, value }) => {
        // `[^r]` passes over the `data-row` of the rows themselves. `data-next` does match, but
        // has no value and so is not counted.
        const isName = /^(?:on[a-z]+|data-(?:pay|[^r]\w+)|class|id)$|^(?:x-|:|@)/.test(name)
        return isName && value ? name : []
      }),
    ]),
  ]
}

/**
 * Split at single spaces, so no piece can hold one. `=` is there four times to be drawn more
 * often, since names need it to get a value.
 */
const PIECES =
  '<b <div <i <a <p <table> <td> <tr> <ul> <li> <select> <svg> <desc> <math> <mi> <title> <img <button <form> <textarea> <xmp> <noscript> <template> <body </ul> </table> </svg> </div> </b> <!-- --> <![CDATA[ <? = = = == " " \' \' > > / ` \\ &quot; &#61; pay() position:fixed <style>b{}</style> Tea'.split(
    ' ',
  )
/**
 * The space in front ends a tag's name, so that ` onclick`, `=` and `pay()` behind an open tag
 * make a working attribute.
 */
const NAMES = ['x-init', 'onclick', 'style', 'data-pay', 'class', 'id', 'href', ':c', '@c', '\n', '\u00a0'].map(
  (name) => ` ${name}`,
)

test('whatever somebody puts together of pieces of markup does nothing in a row, and nothing to the next one', () => {
  // The table way is left out, as `actingIn` parses within a `main`, where cells are dropped. The
  // added ways put the text in either kind of quotes, or write new tags into the middle of it.
  const ways = [
    ...WAYS.slice(0, 3),
    (text: string) => `<div data-row><i title="${text}">Tea</i></div>`,
    (text: string) => `<div data-row><i title='${text}'>Tea</i></div>`,
    (text: string) => `<div data-row>${text.replaceAll('\n', '<br>')}</div>`,
    (text: string) => `<div data-row>${text.replaceAll('Tea', '<mark title="found">$&</mark>')}</div>`,
  ]
  const acting = (text: string) => ways.flatMap((write) => actingIn(write(text)))
  // Counts the raw texts that act. Without it, the test would also pass if the pieces never made
  // anything that does.
  let hostile = 0
  const pieces = array(constantFrom(...PIECES, ...NAMES), { minLength: 2, maxLength: 14 })
  const harmless = property(pieces, (parts) => {
    const text = parts.join('')
    if (acting(text).length > 0) hostile++
    const told = inert(text)
    expect([acting(told), textsAsWritten(told)]).toEqual([[], text])
  })
  // Each hides its end from one of two readings: within other quotes, in a title, or as a text of JSON.
  const hidden = [`<b title="'><div></ul>">`, '<title>"><div></ul></title>', `"<b='/ style="`]
  // The seed keeps the texts the same from run to run. Each example is a list of arguments, here
  // one array that holds the whole text as a single piece.
  assert(harmless, { numRuns: 3000, seed: 7, examples: hidden.map((text) => [[text]]) })
  // A change to the pieces, the names or the seed shifts this count.
  expect(hostile).toBeGreaterThan(1000)
})

test('what a text closes itself, what acts no more, and the places in the draft of a mail, stay what they are', () => {
  const told = {
    draft: 'Dear <first-name> <name>,<br>see <a href="https://tea.example">this</a> <ul><li>Tea<li>Milk</ul>',
    list: inert('<ul><li data-list="bullet" class="a" onclick="b()" :c="d" style="position: relative">Tea</li></ul>'),
    copied: '<i>One</i><p>Two<p>Three',
    mail: `<table width="600" bgcolor="#fff" role="presentation"><tr><td align="center" style="font: 14px Arial; color: red">It's <a href="https://tea.example/?a=b&class=7" target="_blank">"tea"</a></td></tr></table>`,
    drawing: '<svg viewBox="0 0 9 9" fill="none"><path d="M1 2v3" stroke-width="2" /></svg>',
    code: `if (a < b && c > d) { x = '<b>' + y + '</b>' } // it's "ok"`,
    rule: { operator: '<', conditions: '[{"operator":"<"}]' },
    kept: JSON.stringify({ html: `<ol><li data-list="bullet" class="ql-indent-1">It's</li></ol>`, unit: 'data-rate' }),
    settings: `theme="dark"\nsize='3'`,
    sizes: [7, '1 < 2', `5" pipe, 3' long = 2`],
    links: `It's at https://tea.example/@ada?si=1&t=on, https://tea.example/on-sale?page=2 and <https://tea.example/orders?id=7>`,
    rated: '<meter min="0" max="5" value="4"></meter> <math display="block"><mi mathvariant="normal">x</mi></math>',
    note: inert(
      `<ol><li data-list="bullet" class="ql-indent-1">It's</li></ol><ul data-type="taskList"><li data-checked="true">Tea</li></ul>`,
    ),
    // From each apostrophe, the search for a sign could go on to the end.
    book: "It's Ada's. ".repeat(100_000),
  }
  // `list` and `note` have been through `inert` already, so for them this also says that a second
  // pass adds nothing. Numbers stay numbers, and nested objects keep their shape.
  expect(inertWithoutElements(told)).toEqual(told)
})

test.for<[string, string]>([
  [
    `<a href="#top">Up</a> <a href="https://tea.example">Tea</a>`,
    `<a href|="#top">Up</a> <a href="https://tea.example">Tea</a>`,
  ],
  ['<b style="top: 0; color: red">Tea</b>', '<b style="top|: 0; color: red">Tea</b>'],
  [
    '<p><b style="display: flex; padding: 2em; background: linear-gradient(red, rgb(0 0 9)) 0 0 / cover">Tea</b>',
    '<p><b style="display: flex; padding: 2em; background: linear-gradient(red, rgb(0 0 9)) 0 0 / cover">Tea</b>',
  ],
  // It goes on to the end of the mail under another name.
  ['<input style="display: none">Tea', '<input| style|="display: none">Tea'],
  ['<i class="mention">Ada</i> <li class="ql-indent-1">Tea', '<i class|="mention">Ada</i> <li class="ql-indent-1">Tea'],
  ['<answer>Tea</answer>', '<answer>Tea</answer>'],
  ['<table><tr><td>Tea<tr><td>It is', '<table|><tr|><td|>Tea<tr|><td|>It is'],
])('only what acts in a text has another name: %s', ([text, told]) => {
  // The bar shows where joiners went: behind the name they change. With `top|: 0`, the browser
  // knows no such property and drops it, while `color: red` beside it still holds.
  expect(inert(text).replaceAll(JOINERS, '|')).toBe(told)
})

test.for<[string, (mail: string) => unknown]>([
  ['a row', inert],
  ['JSON', (mail) => JSON.parse(inert(JSON.stringify(mail)))],
])('the style sheet of a mail in %s moves no button, nor is it seen, and it is saved as it was', ([, tell]) => {
  const mail = '<style type="text/css">button { position: fixed }</style><p title="5&quot;">Tea</p>'
  function shown(text: unknown) {
    // The row has to be in the live document, or the sheet would not reach the button and there
    // would be no height to read.
    const list = document.body.appendChild(document.createElement('ul'))
    list.innerHTML = `<li contenteditable>${text}</li><button>Archive</button>`
    const [row, button] = list.children as Iterable<HTMLElement>
    const { position } = getComputedStyle(button as Element)
    const height = row?.offsetHeight
    // Both readings come before this, as a removed element has no height. Left in place, the raw
    // sheet would go on moving buttons in the next call.
    list.remove()
    return { position, height, saved: textsAsWritten(row?.innerHTML) }
  }
  expect(shown(mail)).toMatchObject({ position: 'fixed', saved: mail })
  // The height must equal that of the raw mail, in which the browser hides the sheet: if its text
  // showed, the row would be taller.
  expect(shown(tell(mail))).toEqual({ ...shown(mail), position: 'static' })
})

test('a page can read the JSON of a row, whatever its texts leave open', () => {
  const settings = { rule: 'a <b', on_hold: 'id=5', note: `it's "c" = 5`, more: ['<p title=', 'd=1'] }
  // The open tag in `rule` would take the keys and quotes behind it for attributes. Whatever is
  // put in has to stay within the strings, or `JSON.parse` could throw.
  const told = inert(JSON.stringify(settings, null, 2))
  expect(textsAsWritten(JSON.parse(told))).toEqual(settings)
})
