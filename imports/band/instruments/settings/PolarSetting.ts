/*
 * Stores a point in polar form, measures distances to it on the plane and translates it into a
 * style's list of powers. Subclasses supply the standard point and the choice of the closest
 * preset. The point never changes after construction; a move yields a new object with an empty
 * cache.
 */
import { rounded } from "../../../lib/numbers";
import { interpolateBetweenPolesInPolarChart } from "../PatternLandscape";
import type { LandscapePreset, PatternLandscape } from "../PatternLandscape";
import type { InstrumentSetting } from "./InstrumentSetting";
import { numberWithin, readStored } from "./readStored";

/**
 * The disc has radius 1, so two points on the rim match up to about 0.03 of a turn apart.
 */
const sameWithin = 0.2;

/** A point on a feel disc: how far from the centre, and in which direction (as a fraction of a turn). */
export abstract class PolarSetting implements InstrumentSetting {
  readonly polarR: number;
  readonly polarTheta: number;
  /**
   * Keyed by the landscape object itself; entries can't go stale through the point, which is
   * fixed.
   */
  private readonly powers = new Map<PatternLandscape, readonly number[]>();

  constructor(
    stored: unknown,
    private readonly standard: { r: number; t: number },
  ) {
    const point = readStored({ r: numberWithin(0, 1), t: numberWithin(0, 1) }, stored);
    this.polarR = point.r ?? standard.r;
    this.polarTheta = point.t ?? standard.t;
  }

  abstract closestPresetForLandscape(landscape: PatternLandscape): LandscapePreset;

  serialize() {
    // The standard point is written as an empty form, which reads back as whatever standard the
    // subclass then passes.
    const standard = this.polarR === this.standard.r && this.polarTheta === this.standard.t;
    return standard ? {} : { r: this.polarR, t: this.polarTheta };
  }

  closeTo(stored: unknown): boolean {
    const other = this.withStored(stored);
    return this.distanceTo(other.polarR, other.polarTheta) <= sameWithin;
  }

  withPolarCoordinates(r: number, theta: number): this {
    return this.withStored({ r: rounded(r, 3), t: rounded(theta, 3) });
  }

  /** What the point means for a style. Kept, since styles ask for every measure. */
  powersForLandscape(landscape: PatternLandscape): readonly number[] {
    let powers = this.powers.get(landscape);
    if (!powers) {
      const { centerPowers, poles } = landscape;
      powers = interpolateBetweenPolesInPolarChart(centerPowers, poles, this.polarR, this.polarTheta);
      this.powers.set(landscape, powers);
    }
    return powers;
  }

  /** On the plane. */
  protected distanceTo(r: number, theta: number): number {
    // Plane coordinates make directions 0 and 1 coincide and let direction lose its weight near
    // the centre, where comparing the raw numbers would tell equal points apart.
    const [x, y] = onPlane(this.polarR, this.polarTheta);
    const [otherX, otherY] = onPlane(r, theta);
    return Math.hypot(x - otherX, y - otherY);
  }

  private withStored(stored: unknown): this {
    return new (this.constructor as new (stored: unknown) => this)(stored);
  }
}

function onPlane(r: number, theta: number): [x: number, y: number] {
  return [r * Math.cos(2 * Math.PI * theta), r * Math.sin(2 * Math.PI * theta)];
}
