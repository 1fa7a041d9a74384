import { expect, test } from 'vitest'
import { columnWeights } from './column-measure'

test('Korean headings get the room of their letters, which are twice as wide', () => {
  const widthsOf = (headers: string[], cells: string[]) => columnWeights({ headers, rows: [cells] })
  expect(widthsOf(['번호', '담당자'], ['1', '로고 리뉴얼 시안 세 가지'])).toEqual(
    widthsOf(['Numb', 'Person'], ['1', 'Logo renewal, in 3 ways.']),
  )
})
