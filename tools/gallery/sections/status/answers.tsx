/*
 * Shows long answers that are clamped, citation chips and relative times, first one by one and
 * then together in a long run. The same `Answer` fills each clamp, so the clamps differ only by
 * their props. Times are counted back from one moment taken at the first render, and the chips
 * share one source.
 */
import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { CitationChip } from '@quendal/design-system/citation'
import { Button } from '@quendal/design-system/control-button'
import { RelativeTime } from '@quendal/design-system/relative-time'
import { FileTextIcon15 } from '@quendal/icons/icons-15'
import { toast } from '@quendal/kit/notify'
import { useState } from 'react'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME } from '../../samples'

export const title = 'Long answers and times'

const MINUTE_MS = 60_000

/**
 * Spread into each chip. Props written after the spread win, which is how one chip replaces
 * `label` with the long name and keeps the rest.
 */
const SOURCE = {
  icon: FileTextIcon15,
  label: 'Annual report',
  locator: 'Page 14',
  excerpt: 'Orders rose in every quarter, most of all in the north, where two new shops opened.',
  onOpen: () => toast.info('The source would open now'),
}

/**
 * Six paragraphs and a link button: enough text to be cut at the heights used below, with
 * something at the very end that can take focus while hidden.
 */
function Answer() {
  return (
    <div className="flex flex-col gap-2">
      {['January', 'February', 'March', 'April', 'May', 'June'].map((month) => (
        <p key={month}>In {month} orders rose again, and the stock in the north ran low before the month was over.</p>
      ))}
      <Button variant="link" className="self-start">
        See the table
      </Button>
    </div>
  )
}

export default function Answers() {
  // `Date.now` is passed uncalled, so React calls it once, on mount. Later renders keep the same
  // `now`, and the values computed from it do not move. Minutes are subtracted: 5 gives `now -
  // 300_000`, while -120 gives `now + 7_200_000`, two hours ahead.
  const [now] = useState(Date.now)
  return (
    <>
      <Example
        title="Clamp"
        note="Tab into the hidden part opens it."
        className="grid grid-cols-[repeat(auto-fit,minmax(min(14rem,100%),1fr))] items-start gap-6"
      >
        <ChatClamp maxHeight={160}>
          <Answer />
        </ChatClamp>
        <ChatClamp maxHeight={160} toggleBelowText>
          <Answer />
        </ChatClamp>
        <ChatClamp maxHeight={160} chevronToggle className="rounded-group bg-muted p-3">
          <Answer />
        </ChatClamp>
      </Example>
      <Example title="Citations">
        <p className="w-full">
          Orders rose by a fifth
          <CitationChip face="marker" number={1} {...SOURCE} />, and most of that in the north.
        </p>
        <CitationChip number={1} chipSuffix="p. 14" {...SOURCE} />
        <CitationChip {...SOURCE} label={LONG_NAME} />
      </Example>
      <Example title="Relative time" className="gap-x-6">
        {[0, 5, 180, 3000, -120].map((minutes) => (
          <RelativeTime key={minutes} value={now - minutes * MINUTE_MS} />
        ))}
        <RelativeTime value="no date" options={{ fallback: 'Never' }} />
      </Example>
      <FiveHundred
        className="flex-col flex-nowrap items-stretch"
        draw={(number) => (
          <ChatClamp maxHeight={96}>
            <RelativeTime value={now - number * MINUTE_MS} /> <CitationChip number={number} {...SOURCE} />
            <Answer />
          </ChatClamp>
        )}
      />
    </>
  )
}
