import { expect, test } from 'vitest'
import { withoutQueries } from './scrub'

test.for([
  ['at https://a.example/b?code=1#c and http://d.example#e.', 'at https://a.example/b and http://d.example'],
  ['"vivazevora://open?app=a" <HTTPS://a.example?b>', '"vivazevora://open" <HTTPS://a.example>'],
  ['back by acme+crm://signed-in?code=1', 'back by acme+crm://signed-in'],
  [
    'mailto:a@b.example?subject=c file:///a?b xhttps://a?b why?',
    'mailto:a@b.example?subject=c file:///a?b xhttps://a?b why?',
  ],
] as const)('%s', ([text, expected]) => {
  expect(withoutQueries(text, 'acme+crm')).toBe(expected)
})
