/** Why the last try failed, for whoever looks at the form only after its notice has gone. */
export const NotSaved = ({ error }: { error: { readonly message: string } | null }) =>
  error && <p className="wrap-anywhere min-w-0 text-destructive-ink">{error.message}</p>
