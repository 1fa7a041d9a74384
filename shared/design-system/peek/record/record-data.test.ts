/*
 * Checks `peekRecordData` through the JSON text of its result, so the order of the keys counts as
 * well as their values. Each row holds a name, the fields laid over a small base record, and the
 * JSON expected after the shared start.
 */
import { createElement } from 'react'
import { expect, test } from 'vitest'
import type { PeekRecord } from './record'
import { peekRecordData } from './record-data'

/**
 * Kind and id enter the map first and no row replaces them, so every expected text can begin with
 * this.
 */
const START = '"kind":"Task","id":"1"'

// `test.for` hands over each row whole, as one argument. The expected texts carry no outer braces,
// since the assertion adds them.
test.for<[string, Partial<PeekRecord>, string]>([
  ['a bare record', {}, '"name":"Plan"'],
  [
    'elements become their text',
    {
      title: createElement('b', null, 'Plan ', 2),
      subtitle: createElement('i', null, 'Late'),
      badge: { text: 'Open' },
    },
    '"name":"Plan 2","subtitle":"Late","type":"Open"',
  ],
  [
    'a callout',
    { callout: { title: 'Mind', lines: [{ text: 'a', hint: 'A' }, { text: 'b' }] } },
    '"name":"Plan","note":"Mind — A — b"',
  ],
  [
    'properties replace earlier keys, and any name is one',
    {
      body: [
        { property: 'name', value: 'Other', section: 'Ignored' },
        { property: '__proto__', value: 'x', href: '/x' },
      ],
    },
    '"name":"Other","__proto__":"x (/x)"',
  ],
  [
    'sections give nothing, a value or an object',
    {
      body: [{ section: 'None' }, { section: 'Tags', tags: ['a'] }, { section: 'Off', toggle: { on: false } }],
      aside: [
        {
          section: 'Both',
          text: 't',
          rows: [{ text: 'r', status: { text: 'Done' }, href: '/r' }],
          links: [{ text: 'l', href: '/l' }],
        },
      ],
    },
    '"name":"Plan","Tags":["a"],"Off":false,"Both":{"text":"t","links":["l — /l"],"rows":["r — (Done) — /r"]}',
  ],
  [
    'facts and the link come last; parts and tabs not at all',
    {
      href: '/1',
      body: [{ fact: 'Due', meta: 'May', href: '/d' }, { part: 'access' }, { property: 'Owner', value: 'Ida' }],
      tabs: [{ id: 't', label: 'T', blocks: [{ fact: 'Hidden' }] }],
    },
    '"name":"Plan","Owner":"Ida","facts":["Due (May) — /d"],"link":"/1"',
  ],
])('%s', ([, record, json]) => {
  // The row's fields are spread last and so override the base, as where elements replace the title
  // `Plan`. `JSON.stringify` lists own keys only: a `__proto__` that had become the prototype
  // would be missing from the text.
  expect(JSON.stringify(peekRecordData({ id: '1', kind: 'Task', title: 'Plan', ...record }))).toBe(`{${START},${json}}`)
})
