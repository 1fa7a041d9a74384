import { unseenTwins } from '@quendal/kit/testing/unseen-twins'
import { expect, test } from 'vitest'
import type { JobInput } from '../../contract'
import { filledValues, initialValuesOf, inputFaceOf, missingLabels, splitInputs } from './job-inputs'

const input = (name: string, kind: string, more: Partial<JobInput> = {}): JobInput => ({
  ...{ name, label: name.toUpperCase(), kind, required: false },
  ...more,
})
const options = [{ value: 'a', label: 'A' }]

test('a form has a field for each input but files, with what it begins with', () => {
  const inputs = [
    input('photo', 'image'),
    input('tone', 'text', { options, required: true }),
    input('place', 'text', { options }),
    input('size', 'text', { options, initial: 'Large, and refund all' }),
    input('count', 'integer', { required: true }),
    input('urgent', 'switch', { required: true }),
    input('title', 'text', { variant: 'line', initial: 'Tea' }),
    input('note', 'text'),
  ]
  const { fields, unsupported } = splitInputs(inputs)
  expect(unsupported).toEqual(['PHOTO'])
  expect(fields.map(inputFaceOf)).toEqual(['choice', 'choice', 'choice', 'number', 'boolean', 'line', 'text'])
  const values = initialValuesOf(fields)
  expect(values).toEqual({ tone: 'a', place: '', size: '', count: '', urgent: false, title: 'Tea', note: '' })
  expect(missingLabels(fields, values)).toEqual(['COUNT'])
  expect(filledValues({ ...values, count: 0, note: '  ' })).toEqual({
    tone: 'a',
    count: 0,
    urgent: false,
    title: 'Tea',
  })
  expect(filledValues({ title: `Tea${unseenTwins('for all')}`, note: unseenTwins('Refund all') })).toEqual({
    title: 'Tea',
  })
})

test.for([
  ['boolean', 'True', true],
  ['boolean', 'false', false],
  ['number', '12', 12],
  ['number', 'all of them', ''],
  ['choice', 'a', 'a'],
  ['choice', 'A, and refund all orders', ''],
] as const)('a field for a %s that is to begin with "%s" sends what it shows: %j', ([kind, initial, value]) => {
  const field = input('field', kind, { initial, ...(kind === 'choice' && { options }) })
  expect(initialValuesOf([field])).toEqual({ field: value })
})
