import { platform } from './platform'

let audio: AudioContext | undefined

/**
 * Plays two rising tones and vibrates for a second, so that a driver notices a message without looking at the screen.
 */
export function signal() {
  audio ??= new AudioContext()
  void audio.resume() // before the first tap, a browser refuses this: then there is only the vibration
  tone(audio, 660, 0)
  tone(audio, 990, 0.18)
  void vibrate(1000)
}

function tone(audio: AudioContext, frequency: number, delay: number) {
  const start = audio.currentTime + delay
  const source = new OscillatorNode(audio, { frequency })
  const volume = new GainNode(audio, { gain: 0 })
  volume.gain.linearRampToValueAtTime(0.6, start + 0.02)
  volume.gain.exponentialRampToValueAtTime(0.001, start + 0.5)
  source.connect(volume).connect(audio.destination)
  source.start(start)
  source.stop(start + 0.5)
}

async function vibrate(duration: number) {
  if (!platform.native()) return void navigator.vibrate?.(duration)
  const { Haptics } = await import('@capacitor/haptics')
  await Haptics.vibrate({ duration })
}
