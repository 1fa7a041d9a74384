import { foldAccents } from '@quendal/kit/fold-accents'

/** The records whose words hold every word of the search, whatever their case and accents. */
export function filterCandidates<Candidate>(
  records: readonly Candidate[],
  search: string,
  wordsOf: (record: Candidate) => string | readonly (string | null | undefined)[],
): Candidate[] {
  const sought = foldAccents(search).split(/\s+/).filter(Boolean)
  return records.filter((record) => {
    const words = foldAccents([wordsOf(record)].flat().join(' '))
    return sought.every((word) => words.includes(word))
  })
}
