import { Button } from '@quendal/design-system/control-button'
import { ClockGlyph, UserGlyph } from '@quendal/icons/glyphs'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { type FoundPerson, lookUpPerson, PersonCard } from '@quendal/rich-content/blocks/app-bindings/references'
import { useEffect, useState } from 'react'

interface MentionProps {
  'data-kind'?: string
  'data-id'?: string
  'data-label'?: string
}

export const MentionElement = ({ 'data-kind': kind, 'data-id': id = '', 'data-label': label = '' }: MentionProps) => (
  // Else "@أحمد 12 rooms" would be read as "@12 أحمد rooms".
  <bdi>
    {kind === 'date' ? (
      <time dateTime={id} data-mention="date">
        <ClockGlyph aria-hidden className="me-1 inline size-[0.9em] align-[-0.1em]" />
        {label}
      </time>
    ) : (
      <PersonMention id={id} label={label} />
    )}
  </bdi>
)

function PersonMention({ id, label }: { id: string; label: string }) {
  const canAsk = useHasAppBinding('lookUpPerson')
  const [answer, setAnswer] = useState<{ id: string; person?: FoundPerson | null }>()
  useEffect(() => {
    if (!canAsk) return
    let isCurrent = true
    const settle = (person?: FoundPerson | null) => isCurrent && setAnswer({ id, person })
    lookUpPerson(id).then(settle, (error: unknown) => {
      console.error('[mention] looking a person up failed', error)
      settle()
    })
    return () => {
      isCurrent = false
    }
  }, [canAsk, id])

  // Nobody was asked, so nothing is said about the person.
  if (!canAsk) return <span data-mention="">@{label}</span>
  if (answer?.id !== id) return <span data-mention="resolving">@{label}</span>
  if (answer.person) return <KnownPerson person={answer.person} />
  return (
    <span data-mention="unresolved" title="Not someone you share an organization with">
      @{label}
    </span>
  )
}

function KnownPerson({ person: { userId, name, role } }: { person: FoundPerson }) {
  const canOpen = useHasAppBinding('PersonCard')
  const [isOpen, setIsOpen] = useState(false)
  const title = role ? `${name} · ${role}` : name
  if (!canOpen) {
    return (
      <span data-mention="person" title={title} className="rounded-full bg-primary/10 px-1.5 text-primary-ink">
        <UserGlyph aria-hidden className="me-1 inline size-[0.9em] align-[-0.1em]" />
        {name}
      </span>
    )
  }
  return (
    <>
      <Button
        variant="link"
        placement="inline"
        glyphTone="primary"
        icon={<UserGlyph />}
        title={title}
        data-mention="person"
        onClick={() => setIsOpen(true)}
      >
        {name}
      </Button>
      {isOpen && <PersonCard userId={userId} onClose={() => setIsOpen(false)} />}
    </>
  )
}
