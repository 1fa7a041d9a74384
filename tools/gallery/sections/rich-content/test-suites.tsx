/*
 * Runs each markdown suite under each preset while rendering, and lists the examples whose result
 * is not as expected. Suite does the run and the count, Difference shows one such example with its
 * known reason, and Source draws each of its three texts in a box that scrolls.
 */
import {
  runSuite,
  SUITE_PRESETS,
  SUITES,
  type SuiteName,
  type SuitePreset,
  type SuiteResult,
} from '@quendal/rich-content/testing/markdown-suites'
import { differenceOf } from '@quendal/rich-content/testing/suite-differences'
import { useMemo } from 'react'
import { Example } from '../../example'

export const title = 'Test suites'

/**
 * Typed by SuiteName, so a new suite doesn't compile until it has a name here.
 */
const NAMES: Readonly<Record<SuiteName, string>> = { commonmark: 'CommonMark', gfm: 'GitHub' }

const Source = ({ title: name, text }: { title: string; text: string }) => (
  <figure className="min-w-0">
    <figcaption className="text-caption text-label-secondary">{name}</figcaption>
    {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and the keyboard must reach what does. */}
    <pre tabIndex={0} className="focus-ring max-h-40 overflow-auto rounded-md bg-fill-secondary p-2 text-xs">
      {text}
    </pre>
  </figure>
)

/**
 * The reason is looked up by both example and preset, as the same example may differ under one
 * preset and not another. Where none is recorded, the line says so.
 */
function Difference({ result, preset }: { result: SuiteResult; preset: SuitePreset }) {
  const { name, section, markdown, expected, actual } = result
  return (
    <li className="border-t border-separator py-3">
      <p className="text-callout">
        <strong>{name}</strong> ({section}): {differenceOf(name, preset) ?? 'No reason is known.'}
      </p>
      <div className="grid gap-2 md:grid-cols-3">
        <Source title="Text" text={markdown} />
        <Source title="Expected" text={expected} />
        <Source title="Here" text={actual} />
      </div>
    </li>
  )
}

function Suite({ suite, preset }: { suite: SuiteName; preset: SuitePreset }) {
  // A run covers the whole suite, so it is repeated just when the suite or the preset changes.
  const results = useMemo(() => runSuite(suite, preset), [suite, preset])
  // The heading counts from this list: 3 others among 10 results read as "7 of 10".
  const others = results.filter(({ isAsExpected }) => !isAsExpected)
  return (
    <Example
      title={`${NAMES[suite]}, read as ${preset}`}
      note={`${results.length - others.length} of ${results.length} examples come out as expected.`}
      className="block"
    >
      <details>
        <summary>The other {others.length}</summary>
        <ul>
          {others.map((result) => (
            <Difference key={result.name} result={result} preset={preset} />
          ))}
        </ul>
      </details>
    </Example>
  )
}

export default function TestSuites() {
  // One entry for each pair of suite and preset. The key joins both, since either alone would
  // repeat.
  return (Object.keys(SUITES) as SuiteName[]).flatMap((suite) =>
    SUITE_PRESETS.map((preset) => <Suite key={`${suite} ${preset}`} suite={suite} preset={preset} />),
  )
}
