/*
 * Pins how stored fields map to a kind, a catalogue entry and a label, along with the limits on
 * rating stars and the size of both catalogues. The rows favour fields whose settings compete or
 * are oddly written, so they record which setting wins.
 */
import { KERNEL_TABLE_IDS } from '@quendal/data/types'
import { expect, test } from 'vitest'
import {
  allowedTypesOf,
  FIELD_KIND_CATALOGUE,
  FIELD_TYPES,
  fieldKindFor,
  fieldTypeLabel,
  fieldTypeOf,
  type KindField,
  ratingMaxOf,
} from '.'

test.for<[KindField, kind: string, type: string, label: string]>([
  [{ type: 'range', format: 'currency', config: { kind: 'datetime' } }, 'datetime', 'datetime', 'Date'],
  [{ type: 'range', unit: '%' }, 'percent', 'percent', 'Percentage'],
  [{ type: 'range', format: 'Rating' }, 'number', 'number', 'Number'],
  [{ type: 'range', format: 'duration' }, 'number', 'duration', 'Duration'],
  [{ type: 'range', display_format: { id: 'measure' } }, 'number', 'measure', 'Size'],
  [{ type: 'text', format: 'EMAIL' }, 'email', 'email', 'Email address'],
  [{ type: 'text', config: { multiline: true } }, 'long_text', 'long_text', 'Long text'],
  [{ type: 'text', format: 'Signature' }, 'text', 'signature', 'Signature'],
  [{ type: 'text', multi: true }, 'text', 'text', 'Text (many)'],
  [{ type: 'list', multi: true }, 'multi_select', 'multi_select', 'Several choices'],
  [{ type: 'relation', config: { allowed_types: [] } }, 'relation', 'relation', 'Link to record'],
  [
    { type: 'relation', config: { allowed_types: ['task'] } },
    'entity_reference',
    'entity_reference',
    'Link to platform item',
  ],
  [{ type: 'relation', relation_target: KERNEL_TABLE_IDS.File }, 'relation', 'attachment', 'File'],
  [{ type: 'formula', config: { via: 'customer' } }, 'lookup', 'lookup', 'Lookup'],
  [{ type: 'formula', format: 'count', config: { via: 'jobs', agg: 'count' } }, 'rollup', 'count', 'Count'],
  [{ type: 'formula', config: { system: 'created_by' } }, 'formula', 'created_by', 'Created by'],
  [{ type: 'constructor', format: 'email' }, 'text', 'text', 'Text'],
])('%j', ([field, kind, type, label]) => {
  // fieldKindFor gets no kernel tables here, while fieldTypeOf uses the known ids. That is why the
  // row that targets the File table expects the kind "relation" beside the type "attachment".
  expect([fieldKindFor(field), fieldTypeOf(field), fieldTypeLabel(field)]).toEqual([kind, type, label])
})

test('a rating has as many stars as its rule says, within reason', () => {
  const starsFor = (value: unknown) => ratingMaxOf({ rules: [{ kind: 'max', value }] })
  // The bounds are 1 and 10 inclusive: 10 is kept, 11 is not cut down to 10 but replaced by 5.
  expect([0, 11, 2.5, 'ten', '7', 10].map(starsFor)).toEqual([5, 5, 5, 5, 7, 10])
})

test('both catalogues are whole', () => {
  // The 39 entries are 20 field kinds, 9 special formats, signature and button, 4 text looks,
  // "measure" and 3 system values; "rating" is in two lists but counts once. Adding a type means
  // raising the number here.
  expect([FIELD_TYPES.length, FIELD_KIND_CATALOGUE.size]).toEqual([39, 32])
  expect(allowedTypesOf({ config: { allowed_types: [' Task ', '', 5] } })).toEqual(['task', '5'])
})
