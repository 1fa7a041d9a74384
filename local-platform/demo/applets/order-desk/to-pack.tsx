import { RowDeck } from '@quendal/applets/react'

const ANSWERS = [
  { id: 'packed', label: 'Packed', edge: 'right', tone: 'success' },
  { id: 'shipped', label: 'Shipped', edge: 'left', tone: 'neutral' },
]

export default function ToPack() {
  return (
    // As high as the window has room below the headings, so that a card's fields and the deck's buttons need no scrolling.
    <div className="mx-auto h-[clamp(20rem,100dvh-10rem,32rem)] max-w-2xl">
      <RowDeck
        source="orders"
        title="Orders to pack"
        text="name"
        kicker="customer"
        fields={['amount', 'ordered_on']}
        answer="status"
        answers={ANSWERS}
        answerValues={{ packed: 'Packed', shipped: 'Shipped' }}
        query={{ where: [{ column: 'status', op: 'eq', value: 'Open' }], sort: [{ column: 'ordered_on' }] }}
        place="box"
      />
    </div>
  )
}
