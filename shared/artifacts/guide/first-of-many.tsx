import { ShowMoreRow } from '@quendal/design-system/loaders'
import { type ReactNode, useState } from 'react'

const AT_A_TIME = 200

/** The first of many things, and what shows the next ones. Thousands at once would hold up the page. */
export function useFirstOfMany<Item>(
  all: readonly Item[],
  atATime = AT_A_TIME,
): readonly [first: readonly Item[], more: ReactNode] {
  const [most, setMost] = useState(atATime)
  if (all.length <= most) return [all, null]
  const more = <ShowMoreRow shown={most} total={all.length} onShowMore={() => setMost(most + atATime)} />
  return [all.slice(0, most), more]
}
