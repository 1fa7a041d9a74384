import { Link, useCompany } from '@quendal/site'

export default function About() {
  const company = useCompany()
  return (
    <article className="northwind-about">
      <p className="northwind-lead">Since 2009</p>
      <h1>Small makers, short ways</h1>
      <p>{company.about}</p>
      <ul>
        <li>
          <strong>11</strong> makers whom we visit each year
        </li>
        <li>
          <strong>2,500</strong> orders last year
        </li>
        <li>
          <strong>0</strong> crates thrown away
        </li>
      </ul>
      <p>
        <Link href="/forms">Ask for an offer</Link>
      </p>
    </article>
  )
}
