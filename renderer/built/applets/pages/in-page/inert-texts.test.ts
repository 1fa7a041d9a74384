import { expect, test } from 'vitest'
import { inertTexts } from './inert-texts'

const inert = inertTexts('~', new Set(['onclick', 'onerror']))

test.for([
  '<button id="pay">5 = 5</button>',
  '<a href="https://maps.example/@48.2,16.3,15z?entry=map">Map</a>',
  'https://meet.example/@ada?action=join&href=&id=5',
  'x := 5',
])('a page reads %s letter for letter', (text) => {
  expect(inert({ [text]: [text] })).toEqual({ [text]: [text] })
})

test.for([
  [`<b onclick="pay('x')">`, `<b ~onclick="pay('x')">`],
  ['" onerror = pay() title="', '" ~onerror = pay() title="'],
  ['<b a//onclick=pay()>', '<b a//~onclick=pay()>'],
  ['<a href="\u0001 javascript:pay()">', '<a ~href="\u0001 javascript:pay()">'],
  ['<b title="a"@click.once="pay()" data-x-init=pay()>', '<b title="a"~@click.once="pay()" ~data-x-init=pay()>'],
])('but the handler in %s gets another name', ([text, told]) => {
  expect(inert(text)).toBe(told)
})
