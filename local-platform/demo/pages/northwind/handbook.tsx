import { Link } from '@quendal/site'

export default function Handbook() {
  return (
    <article className="mx-auto w-full max-w-6xl space-y-4 px-4 py-10 *:max-w-2xl sm:px-6">
      <h1 className="font-semibold text-2xl">Handbook</h1>
      <p>Everybody has thirty days of holiday a year. Tell your team two weeks ahead.</p>
      <p>
        <Link href="/workspace/docs/handbook/travel" className="underline underline-offset-4">
          Travel
        </Link>
      </p>
    </article>
  )
}
