/*
 * Checks how the system's locale variables reach a page through the query of its address, and that
 * the formats set there decide how days and numbers are typed.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { numberToType } from '../decimal-sign'
import { dateOrderOf, setComputerFormats } from '.'
import { formatFields, formatsInAddress } from './formats-in-address'

test.for([
  [{ LANG: 'en_GB.UTF-8' }, { days: 'en-GB', numbers: 'en-GB' }],
  [
    { LANG: 'en_US.UTF-8', LC_TIME: 'de_CH.UTF-8', LC_NUMERIC: 'fr_FR@euro' },
    { days: 'de-CH', numbers: 'fr-FR' },
  ],
  [
    { LANG: 'de_DE.UTF-8', LC_TIME: '', LC_NUMERIC: 'en_GB' },
    { days: 'de-DE', numbers: 'en-GB' },
  ],
  [{ LANG: 'de_DE.UTF-8', LC_TIME: 'C.UTF-8', LC_NUMERIC: 'POSIX' }, {}],
  [
    { LC_ALL: 'en_US.UTF-8', LC_TIME: 'de_DE.UTF-8' },
    { days: 'en-US', numbers: 'en-US' },
  ],
] as const)('%j tells pages %j', ([env, formats]) => {
  // `LC_ALL` wins over the variable for days or numbers, and `LANG` comes last. "C.UTF-8" and
  // "POSIX" still count as set, so they hide the German `LANG` and yield no field.
  expect(formatsInAddress(`?${new URLSearchParams(formatFields(env))}`)).toEqual(formats)
})

test('a name that is no locale is none', () => {
  expect(formatsInAddress('?day-formats=%00&number-formats=')).toEqual({})
})

test('days and numbers are typed as the chosen formats have them, also on an English system', () => {
  vi.stubGlobal('navigator', { language: 'en-US' })
  // Registered before the formats are set, so that a failing expectation cannot leave them behind
  // for later tests.
  onTestFinished(() => {
    vi.unstubAllGlobals()
    setComputerFormats({})
  })
  setComputerFormats({ days: 'de-CH', numbers: 'de-DE' })
  expect([dateOrderOf(), numberToType(1250.5)]).toEqual(['dmy', '1250,5'])
})
