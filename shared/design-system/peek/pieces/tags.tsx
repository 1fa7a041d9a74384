/**
 * Draws each distinct tag once, in order of first appearance, since the tag is also its React key;
 * an empty list draws nothing.
 */
export function PeekTags({ tags }: { tags: readonly string[] }) {
  if (tags.length === 0) return null
  return (
    <div className="flex flex-wrap gap-1">
      {[...new Set(tags)].map((tag) => (
        <span
          key={tag}
          title={tag}
          className="max-w-full truncate rounded-[0.3125rem] bg-fill px-1.5 text-footnote/5 text-muted-foreground"
        >
          {tag}
        </span>
      ))}
    </div>
  )
}
