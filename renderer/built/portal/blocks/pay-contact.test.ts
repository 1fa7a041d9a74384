/*
 * Checks the order in which payContactLine looks for a contact, and the words it makes of each.
 * Each case gives the footer links, the stored contact, and the expected text and href.
 */
import { expect, test } from 'vitest'
import { payContactLine } from './pay-contact'

/**
 * The leading "Phone:" must go, or the line would read "Call Phone: Front desk to pay".
 */
const DESK = { label: 'Phone: Front desk', href: 'tel:+12065550100' }
const MAIL = { label: 'Write to us', href: 'mailto:pay@harbor.example?subject=Bill' }

test.for([
  ['a number by its name', [MAIL, DESK], {}, 'Call Front desk to pay', DESK.href],
  ['a number without a name', [{ ...DESK, label: 'Call' }], {}, 'Call +12065550100 to pay', DESK.href],
  [
    'a name that only begins like the word',
    [{ ...DESK, label: 'Callisto Ltd' }],
    {},
    'Call Callisto Ltd to pay',
    DESK.href,
  ],
  [
    'the company’s number before a mailbox',
    [MAIL],
    { phone: ' 206 555 0199 ' },
    'Call 206 555 0199 to pay',
    'tel:+12065550199',
  ],
  ['a mailbox without its subject', [MAIL], { phone: 'ask inside' }, 'Email pay@harbor.example to pay', MAIL.href],
  [
    'the company’s mailbox, where the number is no text',
    [],
    { phone: 2065550199, email: ' a@b.example ' },
    'Email a@b.example to pay',
    'mailto:a@b.example',
  ],
] as const)('%s', ([, links, contact, text, href]) => {
  expect(payContactLine(links, contact)).toEqual({ text, href })
})

test('nobody is named where nobody can be reached', () => {
  // A web link is neither a number nor a mailbox, and the space in the address keeps it from
  // passing as one.
  expect(payContactLine([{ label: 'Shop', href: 'https://harbor.example' }], { email: 'a@b c' })).toBeNull()
})
