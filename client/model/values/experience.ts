import type * as P from '#protocol'

const MIN_PLAYERS = 1
const MAX_PLAYERS = 20

export class PlayerCountInfo {
  torvelPlayerCount: P.Variant.PlayerCount | null
  constructor({ playerCount }: { playerCount?: P.Variant.PlayerCount }) {
    this.torvelPlayerCount = playerCount ?? null
  }
  get bounds(): [number, number] {
    const any = (): [number, number] => [MIN_PLAYERS, MAX_PLAYERS]
    return (
      this.torvelPlayerCount?.Match({
        Any: any,
        Exact: ({ value }) => [value, value],
        Range: ({ min, max }) => {
          const minimum = min?.value ?? MIN_PLAYERS
          return [minimum, max?.value ?? minimum]
        },
      }) ?? any()
    )
  }
  get minimumPlayers() {
    return this.bounds[0]
  }
  get maximumPlayers() {
    return this.bounds[1]
  }
  toString() {
    const [minimum, maximum] = this.bounds
    const texts = { Any: 'Any', Exact: `${minimum}`, Range: `${minimum} - ${maximum}` }
    return this.torvelPlayerCount ? texts[this.torvelPlayerCount.is] : '-'
  }
  update(playerCount: P.Variant.PlayerCount) {
    this.torvelPlayerCount = playerCount
  }
}

export class MinimumAge {
  minimumAge: number | null
  constructor({ ageRange }: { ageRange?: P.Product.AgeRange }) {
    this.minimumAge = ageRange?.min?.value ?? null
  }
  toString() {
    return this.minimumAge === null ? 'Any' : `${this.minimumAge}+`
  }
  update(range: P.Product.AgeRange) {
    this.minimumAge = range.min?.value ?? null
  }
}

export class ExperienceReleaseStatus {
  torvelReleaseStatus: P.Product.ReleaseStatus | null
  constructor({ releaseStatus }: { releaseStatus?: P.Product.ReleaseStatus }) {
    this.torvelReleaseStatus = releaseStatus ?? null
  }
  get isAlpha() {
    return this.torvelReleaseStatus?.is === 'Alpha'
  }
  get isBeta() {
    return this.torvelReleaseStatus?.is === 'Beta'
  }
  get isInDevelopment() {
    return this.torvelReleaseStatus?.is === 'Development'
  }
  get isDiscontinued() {
    return this.torvelReleaseStatus?.is === 'Discontinued'
  }
  get isReleased() {
    return this.torvelReleaseStatus?.is === 'Released'
  }
  update(status: P.Product.ReleaseStatus) {
    this.torvelReleaseStatus = status
  }
}
