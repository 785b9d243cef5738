/** Lengths of the bones, offsets of the joints and, from `rThigh` on, how thick the body is drawn. */
export const BODY_DIMENSIONS = {
  thigh: 49,
  shin: 47,
  torso: 60,
  /** Upper arm. */
  uarm: 30,
  /** Forearm. */
  farm: 32,
  /** Radius. */
  head: 11.5,
  /** From the middle to a hip joint. */
  hipW: 10,
  /** From the middle to a shoulder joint. */
  sw: 20,
  /** From the middle to an ankle in a normal stance. */
  stance: 16,
  rThigh: 13,
  rKnee: 7.5,
  rShin: 6.5,
  rCalf: 9.5,
  rArm: 6.5,
  rFore: 5.5,
  rHip: 15,
  /** Half the waist's width. */
  waistW: 13.5,
  /** Depth of the belly, of the chest and of the upper back. */
  waistF: 11,
  chestF: 16,
  backU: 15,
};

export type Dimensions = Readonly<typeof BODY_DIMENSIONS>;

/** Heights over the floor: of the ankle and the toe of a standing foot, and of a hand resting on its palm. */
export const ANKLE_HEIGHT = 9;
export const SOLE_HEIGHT = 4.2;
export const PALM_HEIGHT = 6.5;
/** Left under a limb that lies on the floor. */
export const FLOOR_GAP = 1.5;

/** The shares of the torso below and above the waist. */
export const LOWER_TRUNK = 0.45;
export const UPPER_TRUNK = 0.55;

export const armLength = (body: Dimensions): number => body.uarm + body.farm;
export const legLength = (body: Dimensions): number => body.thigh + body.shin;
export const standingPelvisHeight = (body: Dimensions): number => ANKLE_HEIGHT + legLength(body) - 3;
