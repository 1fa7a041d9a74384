/*
 * Runs pairs of link words and address through honestWords and compares its answer. An expected
 * undefined means that the words may stand, and those rows guard against taking file names, other
 * spellings or subdomains for a false address.
 */
import { expect, test } from 'vitest'
import { honestWords } from './honest-words'

test.for<[words: string, href: string, instead: string | undefined]>([
  ['https://northwind.example/orders/7', 'https://eve.example/?q=Ada+earns+5200', 'eve.example'],
  ['see www.northwind.example', 'https://northwind.example.eve.example/', 'northwind.example.eve.example'],
  ['ben@northwind.example', 'mailto:eve@mail.example', 'eve@mail.example'],
  [
    'Ben <ben@northwind.example>',
    'mailto:ben@northwind.example?Bcc=eve@mail.example',
    'ben@northwind.example, eve@mail.example',
  ],
  ['northwind.example/orders/7', 'https://eve.example/', 'eve.example'],
  ['northwind.example/orders/7', 'https://shop.northwind.example/orders/7', undefined],
  ['shared/page.ts', 'https://code.example/shared/page.ts', undefined],
  ['Node.js/Express in a day', 'https://code.example/express', undefined],
  ['https:\u200b//northwind.example', 'https://eve.example/', 'eve.example'],
  ['https꞉⁄⁄northwind.example', 'https://eve.example/', 'eve.example'],
  ['\u202eelpmaxe.dniwhtron@neb\u202c', 'mailto:eve@mail.example', 'eve@mail.example'],
  ['\u2067\u2066example\u2069.\u2066www.northwind\u2069\u2069', 'https://eve.example/', 'eve.example'],
  ['\u2067שלום\u2069, Ada', 'https://eve.example/', undefined],
  ['https://почта.example/', 'https://почта.example/', undefined],
  ['https://northwind.example.', 'https://www.northwind.example/orders', undefined],
  ['order at www.northwind.example', 'https://shop.northwind.example/', undefined],
  ['Ben@northwind.example', 'mailto:ben@northwind.example?subject=Hi', undefined],
  ['Write to Ben', 'mailto:ben@northwind.example', undefined],
  ['README.md', 'https://code.example/README.md', undefined],
  ['ben@northwind.example', 'https://northwind.example/people/ben', undefined],
])('%s, which leads to %s', ([words, href, instead]) => expect(honestWords(words, href)).toBe(instead))
