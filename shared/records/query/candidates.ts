const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()

/** The records whose words hold every word of the search, whatever their case and accents. */
export function filterCandidates<Candidate>(
  records: readonly Candidate[],
  search: string,
  wordsOf: (record: Candidate) => string | readonly (string | null | undefined)[],
): Candidate[] {
  const sought = plain(search).split(/\s+/).filter(Boolean)
  return records.filter((record) => {
    const words = plain([wordsOf(record)].flat().join(' '))
    return sought.every((word) => words.includes(word))
  })
}
