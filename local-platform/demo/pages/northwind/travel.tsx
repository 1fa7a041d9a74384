export default function Travel() {
  return (
    <article className="mx-auto max-w-2xl space-y-4 px-6 py-10">
      <h1 className="font-semibold text-2xl">Travel</h1>
      <p>Take the train where it takes less than six hours, and keep the receipts.</p>
    </article>
  )
}
