/*
 * Answers for directives as a page would, from two fixed tasks that it never changes. The mode is
 * chosen when the host is made: it sets the delay of confirming and reading, and whether
 * confirming throws or leaves an item out. Drawing records, labels and copy buttons is the same in
 * every mode that has a host.
 */
import type { AppliedRecord, DirectiveHost } from '@quendal/agents-ui/directives/host'
import { nap } from '@quendal/kit/nap'
import { toast } from '@quendal/kit/notify'
import { TapTargetCopyButton } from '@quendal/tap-target/copy-button'

/** How the page around behaves that carries directives out. */
export const DIRECTIVE_HOSTS = ['working', 'slow', 'failing', 'partly failing', 'missing'] as const
export type DirectiveHostMode = (typeof DIRECTIVE_HOSTS)[number]

const SLOW_MS = 4000
const QUICK_MS = 300

const RECORDS: Readonly<Record<string, Readonly<Record<string, unknown>>>> = {
  'task-1': { title: 'Order barcode labels', status: 'in_progress', due_date: '2026-03-02' },
  'task-2': { title: 'Measure the beams', status: 'done', due_date: null },
}

/**
 * An id that is not among the records gets the fallback as its title.
 */
const titleOf = ({ id, fallback }: { id: string; fallback: unknown }) => String(RECORDS[id]?.title ?? fallback)

/** Carries nothing out, but answers as a page would. */
export function pretendDirectiveHost(mode: DirectiveHostMode): DirectiveHost {
  // A host without any functions, for a page that carries out no directives.
  if (mode === 'missing') return {}
  const delay = mode === 'slow' ? SLOW_MS : QUICK_MS
  // Counts on over all calls to one host, so ids of created tasks do not repeat within it.
  let made = 0
  return {
    async confirm({ __kind, items }) {
      await nap(delay)
      if (mode === 'failing') throw new Error('The service answered with HTTP 503.')
      // Of three items one fails and two are applied; an empty list has none to fail. The first
      // item is the one left out of the created records.
      const failed = mode === 'partly failing' ? Math.min(1, items.length) : 0
      const records = __kind.includes('_create_')
        ? items.slice(failed).map((item): AppliedRecord => ({ noun: 'task', id: `new-${++made}`, title: item.title }))
        : []
      // Has one entry per item in the same order, failed ones included, and null where no record
      // is known.
      const before = items.map(({ id }) => RECORDS[String(id)] ?? null)
      return { applied: items.length - failed, failed, records, before }
    },
    async readRecord({ id }) {
      await nap(delay)
      return RECORDS[id]
    },
    nouns: (noun) => (noun === 'task' ? { label: 'Task', family: 'Planner', titleColumn: 'title' } : undefined),
    valueLabel: ({ field, value }) => (field === 'status' && value === 'in_progress' ? 'In progress' : undefined),
    renderRecord: ({ title, trashed, ...record }) => (
      <a href={`#${record.id}`} className={trashed ? 'line-through' : 'text-primary-ink underline'}>
        {typeof title === 'string' ? title : titleOf(record)}
      </a>
    ),
    renderCopy: ({ label, value }) => (
      <TapTargetCopyButton value={JSON.stringify(value, null, 2)} ariaLabel={`Copy ${label}`} />
    ),
    openItem: ({ title, subtitle }) => toast.message(title, { description: subtitle }),
  }
}
