/*
 * Shows candidate identities and two pick lists, one with six candidates and one with none. The
 * first list keeps its answer in state, and the second can clear it.
 */
import { type Candidate, CandidateIdentity, CandidatePickList } from '@quendal/design-system/candidates'
import { SocialMark } from '@quendal/design-system/contacts'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'
import { useContact } from '../../samples/peek-records'

export const title = 'Candidates'

const MARA: Candidate = {
  id: 'mara',
  name: 'Mara Lindqvist',
  handle: '@mara',
  followers: 12_345,
  verified: true,
  badge: <SocialMark platform="linkedin" />,
  platform: 'LinkedIn',
  detail: 'Lisbon, Portugal',
  bio: 'Leads sales at Northwind. Before that she sailed around the world, twice, and wrote a book about it.',
  href: 'example.com/mara',
}
/**
 * Ids run from "0" to "3", and the first of these has 0 followers, which is not the same as having
 * no count.
 */
const OTHERS = Array.from({ length: 4 }, (_, index) => ({ id: `${index}`, handle: `@mara${index}`, followers: index }))
/**
 * One full record, one with just a long name, and four without a name. The limit of 3 is half of
 * these six.
 */
const ALL = [MARA, { id: 'long', name: LONG_NAME }, ...OTHERS]

export default function Candidates() {
  // Null means no answer yet. The word "none" shares this state with the ids, so no candidate may
  // have it as an id.
  const [answer, setAnswer] = useState<string | null>(null)
  const contact = useContact()
  return (
    <>
      <Example title="Identities">
        <CandidateIdentity candidate={MARA} size="stage" peek={contact} />
        <CandidateIdentity candidate={MARA} struck />
      </Example>
      <Example title="A choice" className="*:w-full">
        <CandidatePickList
          title="Which Mara is it?"
          status={`${ALL.length} found`}
          candidates={ALL}
          limit={3}
          pickedId={answer === 'none' ? null : answer}
          none={answer === 'none'}
          onPick={({ id }) => setAnswer(id)}
          onNone={() => setAnswer('none')}
          peekFor={({ id }) => (id === 'mara' ? contact : null)}
        />
        <CandidatePickList
          title="Companies"
          candidates={[]}
          pickedId={null}
          onPick={work}
          onNone={() => setAnswer(null)}
          onMore={work}
        />
      </Example>
    </>
  )
}
