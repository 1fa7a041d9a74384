/** A step from the old list to the new one. */
export type EditStep =
  | { type: 'unchanged'; oldIndex: number; newIndex: number }
  | { type: 'removed'; oldIndex: number }
  | { type: 'added'; newIndex: number }

/** The steps that lead from one list to the other and keep as many of their items as can be, in the lists' order. */
export function diffSequences(oldItems: readonly string[], newItems: readonly string[]): EditStep[] {
  const { olds, news } = numbered(oldItems, newItems)
  const lengths = commonLengths(olds, news)
  const stride = news.length + 1
  const steps: EditStep[] = []
  let o = olds.length
  let n = news.length
  while (o > 0 && n > 0) {
    if (olds[o - 1] === news[n - 1]) steps.push({ type: 'unchanged', oldIndex: --o, newIndex: --n })
    else if (at(lengths, (o - 1) * stride + n) >= at(lengths, o * stride + n - 1)) {
      steps.push({ type: 'removed', oldIndex: --o })
    } else steps.push({ type: 'added', newIndex: --n })
  }
  while (o > 0) steps.push({ type: 'removed', oldIndex: --o })
  while (n > 0) steps.push({ type: 'added', newIndex: --n })
  return steps.reverse()
}

/** For each pair of beginnings, how many items they have in common: one flat table, a row for each old item. */
function commonLengths(olds: Int32Array, news: Int32Array): Int32Array {
  const stride = news.length + 1
  const lengths = new Int32Array((olds.length + 1) * stride)
  for (let o = 1; o <= olds.length; o++) {
    const old = olds[o - 1]
    const row = o * stride
    for (let n = 1; n <= news.length; n++) {
      const cell = row + n
      lengths[cell] =
        old === news[n - 1]
          ? at(lengths, cell - stride - 1) + 1
          : Math.max(at(lengths, cell - stride), at(lengths, cell - 1))
    }
  }
  return lengths
}

/** Equal items get equal numbers, since the table compares millions of pairs. */
function numbered(oldItems: readonly string[], newItems: readonly string[]) {
  const numbers = new Map<string, number>()
  const numberOf = (item: string) => {
    const known = numbers.get(item)
    if (known !== undefined) return known
    numbers.set(item, numbers.size)
    return numbers.size - 1
  }
  return { olds: Int32Array.from(oldItems, numberOf), news: Int32Array.from(newItems, numberOf) }
}

const at = (numbers: Int32Array, index: number) => numbers[index] ?? 0
