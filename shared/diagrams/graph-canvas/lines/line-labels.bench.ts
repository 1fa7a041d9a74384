/*
 * Measures how the time for placing labels grows with their number, on a grid where each label has
 * boxes and other lines' labels around it.
 */
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { placeEdgeLabels } from './place-edge-labels'

/** Boxes in a square, each with a labelled line to the next one. */
function labelled(count: number) {
  const columns = Math.ceil(Math.sqrt(count))
  const at = (index: number) => ({ x: (index % columns) * 300, y: Math.floor(index / columns) * 120 })
  const ids = Array.from({ length: count }, (_, index) => index)
  return {
    boxes: ids.map((index) => ({ ...at(index), width: 200, height: 60 })),
    labels: ids.map((index) => {
      // The last line leads to a spot without a box, which only its path needs.
      const [from, to] = [at(index), at(index + 1)]
      const path = `M${from.x + 200} ${from.y + 30} C${from.x + 250} ${from.y + 30} ${to.x - 50} ${to.y + 30} ${to.x} ${to.y + 30}`
      return { id: `${index}`, path, width: 90, height: 21, dot: 12 }
    }),
  }
}

benchmark('Labels of lines', async (row) => {
  const timeFor = (count: number) => {
    const { boxes, labels } = labelled(count)
    return timeOf(() => placeEdgeLabels(labels, boxes))
  }
  const half = await timeFor(2000)
  // Twice the boxes should take about twice the time; comparing each label with every box would
  // come nearer to four times.
  row('4,000 boxes and labels, against 2,000', ratio(await timeFor(4000), half), '2×')
})
