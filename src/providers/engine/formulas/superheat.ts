/** Superheat, °F: how far the suction line is above the dew point at the same pressure. */
export const superheat = (suctionLine: number, dewPoint: number): number => suctionLine - dewPoint;

/** Subcooling, °F: how far the liquid line is below the bubble point at the same pressure. */
export const subcooling = (liquidLine: number, bubblePoint: number): number => bubblePoint - liquidLine;

/** Approach, °F: how far the liquid line is above the air that cools the condenser. */
export const approach = (liquidLine: number, condenserAir: number): number => liquidLine - condenserAir;
