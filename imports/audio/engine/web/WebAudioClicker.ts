/** A blip at an exact time, outside the mixer: it shows where the clock stands. */
export class WebAudioClicker {
  private readonly gain: AudioParam;

  constructor(context: BaseAudioContext) {
    const oscillator = context.createOscillator();
    const gainNode = context.createGain();
    oscillator.frequency.value = 660;
    gainNode.gain.value = 0;
    this.gain = gainNode.gain;
    oscillator.connect(gainNode).connect(context.destination);
    oscillator.start();
  }

  click(time: number): void {
    this.gain.setValueAtTime(0.5, Math.max(0, time - 0.001));
    this.gain.setTargetAtTime(0, time + 0.001, 0.005);
  }
}
