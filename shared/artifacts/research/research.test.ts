import { expect, test } from 'vitest'
import { readResearchReport, reportToMarkdown } from './research-data'

test('a report is read, and whatever else it says stands below', () => {
  const report = readResearchReport({
    __kind: 'research_report',
    title: 'Tides',
    summary: 'They *come* and go.',
    findings: ['Twice a day', { title: 'Springs', description: 'at full moon' }, {}, { finding: 'Neaps', in: 'June' }],
    sections: [{ heading: 'Why', content: 'The moon.' }, 'And the sun.'],
    sources: [{ title: 'Almanac', url: 'https://tides.example' }, 'https://moon.example', { title: 'A skipper' }],
    confidence: 0.9,
    next_steps: ['Measure', { text: 'Compare' }],
  })
  expect(report && reportToMarkdown(report)).toBe(`# Tides

They *come* and go.

## Findings

- Twice a day
- **Springs**: at full moon
- Neaps · In: June

## Why

The moon.

And the sun.

## Next steps

- Measure
- Compare

## Sources

- [Almanac](https://tides.example)
- [https://moon.example](https://moon.example)
- A skipper

## Additional details

- **Confidence:** 0.9
`)
})

test('a section holds what stands below it, and a source without an address is no link', () => {
  const feet = { heading: 'Feet', content: 'Sore.', subsections: ['Without a mat'] }
  const sections = [
    { heading: 'Comfort', content: 'Good.', subsections: [feet] },
    { heading: 'Care', subsections: { Sole: 'Brush it' } },
  ]
  expect(readResearchReport({ sections, sources: ['World Health Office, 2020'] })).toMatchObject({
    sections: [
      { title: 'Comfort', content: 'Good.\n\n### Feet\n\nSore.\n\nWithout a mat' },
      { title: 'Care', content: 'Subsections: Sole: Brush it' },
    ],
    sources: [{ title: 'World Health Office, 2020', url: '' }],
  })
})

test('a report by other names', () => {
  const report = readResearchReport({
    title: 'Tides',
    key_findings: ['Twice a day'],
    references: [{ name: 'Almanac', link: 'https://tides.example' }],
  })
  expect(report).toMatchObject({ findings: ['Twice a day'], sources: [{ title: 'Almanac' }], details: '' })
})

test.for([[null], ['Tides'], [[]], [{ a: 1 }]])('%j is no report', ([value]) => {
  expect(readResearchReport(value)).toBeUndefined()
})
