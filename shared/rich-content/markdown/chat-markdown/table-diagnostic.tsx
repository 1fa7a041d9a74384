/** Says which block a table was drawn from. */
export default function TableDiagnostic({ context }: { context: Readonly<Record<string, string | undefined>> }) {
  return (
    <dl className="wrap-anywhere mt-1 grid grid-cols-[auto_1fr] gap-x-3 font-mono text-muted-foreground text-xs">
      {Object.entries(context).map(([name, value]) => (
        <div key={name} className="contents">
          <dt>{name}</dt>
          <dd>{value ?? '—'}</dd>
        </div>
      ))}
    </dl>
  )
}
