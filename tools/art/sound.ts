/** Samples per second. */
const RATE = 32_000
const SECONDS = 0.7

/** Two soft notes, a fifth apart, that sound like a marimba. Starts are in seconds, pitches in Hz. */
const NOTES = [
  { start: 0, pitch: 587.33, loudness: 0.32 },
  { start: 0.11, pitch: 880, loudness: 0.38 },
]
/** Partials of a note: frequency ratio, loudness and decay rate. */
const OVERTONES = [
  [1, 1, 7],
  [2, 0.18, 11],
  [3.93, 0.14, 26],
] as const

function sample(time: number) {
  let sum = 0
  for (const { start, pitch, loudness } of NOTES) {
    const age = time - start
    if (age < 0) continue
    const strike = Math.min(1, age / 0.004)
    for (const [times, strength, fading] of OVERTONES)
      sum += loudness * strike * strength * Math.exp(-age * fading) * Math.sin(2 * Math.PI * pitch * times * age)
  }
  return sum * Math.min(1, (SECONDS - time) / 0.06)
}

/** The notification sound as a WAV file: 16 bits, one channel. */
export function chime() {
  const count = RATE * SECONDS
  const file = Buffer.alloc(44 + count * 2)
  file.write('RIFF')
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(RATE * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(count * 2, 40)
  for (let index = 0; index < count; index++)
    file.writeInt16LE(Math.round(32_767 * sample(index / RATE)), 44 + index * 2)
  return file
}
