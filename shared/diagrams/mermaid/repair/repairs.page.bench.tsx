import { benchmarkReaders } from '@quendal/testing/hostile-texts'
import { CLEANUP_RULES, REPAIR_RULES } from './rules'

/** The header makes each run of the benchmark a flowchart's line. */
const readers = Object.fromEntries(
  [...CLEANUP_RULES, ...REPAIR_RULES].map(({ rule, apply }) => [rule, (text: string) => apply(text)]),
)

benchmarkReaders('Repairs of diagrams', readers, [
  'A[',
  'A["',
  'A([',
  'A{{',
  '"]',
  'end ',
  '--',
  '-- ',
  '->',
  'A>',
  '**',
  '__',
  ', ',
  '; ',
  '  ',
  'a: ',
  '--> ',
])
