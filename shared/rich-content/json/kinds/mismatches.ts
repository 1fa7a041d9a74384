/** The single mistakes in the checker's sentences, each once with how often it occurs. */
export function mismatchesOf(errors: readonly string[]): { readonly count: number; readonly lines: string[] } {
  const all = errors.flatMap((error) =>
    error
      .replace(/^sample failed schema:\s*/, '')
      .split(/;\s+/)
      .filter((piece) => piece !== ''),
  )
  const counts = new Map<string, number>()
  for (const mismatch of all) counts.set(mismatch, (counts.get(mismatch) ?? 0) + 1)
  const lines = [...counts].map(([mismatch, count]) => (count > 1 ? `${mismatch} (×${count})` : mismatch))
  return { count: all.length, lines }
}
