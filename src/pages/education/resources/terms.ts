/** A word of the trade. Its definitions may hold markup; the one for air conditioning goes first. */
export interface Term {
  /**
   * Row text, search text and page title in one. The search looks at this name and not at the
   * definitions, so a short form belongs in it: tesp finds Total External Static Pressure (TESP).
   * Brackets also keep apart words with two meanings, such as the dew points of air and of
   * refrigerant. The key itself marks the object as a term for nameOf and bodyOf. Neither the list
   * below nor ResourcesPage sorts, so a new word must be put in its alphabetical place by hand,
   * whichever helper makes it and without regard to case: psia stands between Power Factor and
   * Pump Down.
   */
  term: string;
  /**
   * definitionOf takes this one whenever it holds text, and an empty string counts as missing. The
   * view page binds it as HTML: tags work, a literal < would start one, and Angular's sanitizer
   * drops inline styles. Figures that the formulas use too, such as 12,000 Btu/h for a ton or
   * 0.075 lb/ft³ for standard air, are repeated in these texts by hand. The spec checks only the
   * formulas, so a change to such a figure has to be carried over here with care.
   */
  hvac?: string;
  /**
   * Reaches the reader only when hvac is missing or empty; with both filled in, this text is not
   * shown. With neither, definitionOf gives undefined, and the view page shows the title without a
   * card. It is bound as HTML in the same way.
   */
  ref?: string;
}

/**
 * Fills in the air conditioning definition and leaves the ref key out altogether. For example,
 * hvac('Glide', text) becomes an object with the term Glide and that text under hvac; nameOf then
 * gives Glide, and definitionOf gives the text. A word that needs both definitions fits neither
 * helper and has to be written as an object with both keys. The helpers run anew at each call of
 * getTermsAndDefinitions, which ResourcesPage makes whenever the search text changes, so they
 * should stay as cheap as they are.
 */
const hvac = (term: string, definition: string): Term => ({ term, hvac: definition });
/** A word that only refrigeration knows. */
const ref = (term: string, definition: string): Term => ({ term, ref: definition });

/** By the alphabet, as the page shows them. */
export const getTermsAndDefinitions = (): Term[] => [
  hvac(
    'ACFM',
    'Actual cubic feet per minute: the volume of air that really passes. Thin air needs more ACFM to carry the same heat.',
  ),
  hvac(
    'Air Density',
    'The weight of a cubic foot of air. Standard air weighs 0.075 lb/ft³. Warm, humid and mountain air weigh less.',
  ),
  hvac(
    'Approach',
    'Liquid line temperature minus outdoor air temperature. It shows how well the condenser gives off its heat.',
  ),
  hvac(
    'Benchmark',
    'The readings of a system that ran well, kept as its own targets. Later tests are judged by them, also without gauges.',
  ),
  ref('Box Temperature', 'The temperature to which a cooler or freezer keeps its goods.'),
  hvac(
    'Btu/h',
    'British thermal units per hour, the measure of capacity. One Btu warms a pound of water by 1 °F. 12,000 Btu/h are a ton.',
  ),
  hvac(
    'Bubble Point',
    'The temperature at which a liquid refrigerant begins to boil at its pressure. Subcooling is measured from it.',
  ),
  hvac(
    'Bypass Factor',
    'The share of the air that passes the coil as if it had not touched it. The faster the air, the larger the share.',
  ),
  hvac(
    'Capacitor',
    'Stores charge and shifts the current in a motor’s second winding, which makes the motor turn. It is measured in microfarads (µF).',
  ),
  hvac(
    'Carbon Monoxide (CO)',
    'A poisonous gas without color or smell, from incomplete combustion. It is measured in parts per million (ppm).',
  ),
  hvac('CFM', 'Cubic feet per minute, the measure of airflow. Most air conditioners are designed for 400 CFM per ton.'),
  hvac('Combustion Air', 'The air that a burner needs. Without enough of it the flame makes carbon monoxide and soot.'),
  hvac(
    'Compression Ratio',
    'Discharge pressure divided by suction pressure, both counted from vacuum. The higher it is, the hotter the compressor runs and the less refrigerant it moves.',
  ),
  hvac(
    'Condenser',
    'The coil in which hot refrigerant vapor gives off its heat and becomes liquid. On an air conditioner it stands outdoors.',
  ),
  hvac('Contactor', 'The switch that a low voltage closes to start the compressor and the outdoor fan.'),
  hvac(
    'COP',
    'Coefficient of performance: heat moved divided by the power used, both in the same unit. A COP of 3 moves 3 W of heat for each watt.',
  ),
  hvac(
    'Core Tool',
    'Takes the core out of a service valve without losing refrigerant or vacuum. It also shuts off the hose.',
  ),
  hvac(
    'CTOA',
    'Condensing temperature over ambient: how much warmer the refrigerant condenses than the outdoor air. The more efficient the system, the smaller it is.',
  ),
  hvac(
    'Decay Test',
    'The pump is shut off from an evacuated system, and the vacuum is watched. It tells a tight and dry system from a leaking or a wet one.',
  ),
  ref(
    'Defrost',
    'Melts the ice off an evaporator that runs below freezing: with the fan alone, with electric heat or with hot gas.',
  ),
  hvac(
    'Dehumidification',
    'Water that the coil takes out of the air. It begins where the coil is colder than the dew point of the air.',
  ),
  hvac('Dew Point (Air)', 'The temperature at which water begins to condense out of the air.'),
  hvac(
    'Dew Point (Refrigerant)',
    'The temperature at which the last liquid has boiled off at the refrigerant’s pressure. Superheat is measured from it.',
  ),
  hvac(
    'Discharge Line',
    'The line from the compressor to the condenser, the hottest of the circuit. Above 225 °F the oil breaks down.',
  ),
  hvac('Draft', 'The pull that takes flue gases outside. Without it they spill into the room.'),
  hvac('Dry Bulb', 'The temperature of the air as a plain thermometer shows it.'),
  hvac(
    'ECM',
    'Electronically commutated motor. It keeps up the airflow or the torque when the ducts resist, and uses more power for it.',
  ),
  hvac('EER', 'Energy efficiency ratio: cooling in Btu/h divided by the power in watts, as measured at one moment.'),
  hvac(
    'Enthalpy',
    'All the heat in a pound of air, in its temperature and in its moisture. Its change across the coil gives the total capacity.',
  ),
  hvac('Evacuation', 'Takes air and moisture out of the circuit before it is charged.'),
  hvac('Evaporator', 'The coil in which refrigerant boils and takes up heat from the air.'),
  ref(
    'Evaporator Pressure Regulator',
    'Keeps the pressure in an evaporator from falling too low, so that several boxes of different temperature can share a compressor.',
  ),
  hvac(
    'Excess Air',
    'Air that a burner gets beyond what it needs to burn all gas. Some is needed for safety; too much carries heat up the flue.',
  ),
  hvac('Fan Efficacy', 'The blower’s power divided by the air it moves, in watts per CFM. Up to 0.5 is good.'),
  hvac(
    'Filter Drier',
    'Catches dirt and traces of moisture in the liquid line. When it is colder at its outlet than at its inlet, it is plugged.',
  ),
  hvac(
    'Fixed Orifice',
    'A piston or capillary tube that meters the refrigerant through a hole of one size. Such a system is charged by superheat.',
  ),
  hvac(
    'Flame Rectification',
    'A flame lets more current through in one direction than in the other. The control board recognizes the flame by it.',
  ),
  ref(
    'Flash Gas',
    'Vapor that forms in the liquid line when the liquid is not subcooled enough. It starves the metering device.',
  ),
  ref(
    'Fractionation',
    'The parts of a blend leak and boil at different rates, so the mixture changes. That is why blends are charged as liquid.',
  ),
  hvac('Glide', 'The difference between the dew point and the bubble point of a blend at the same pressure.'),
  ref(
    'Head Pressure Control',
    'Keeps the condensing pressure up in cold weather, so that the metering device gets enough liquid.',
  ),
  hvac(
    'Heat Pump',
    'An air conditioner that can also run the other way around and move heat from outdoors into the house.',
  ),
  ref(
    'Hot Gas Bypass',
    'Leads some hot vapor back to the low side when there is little to cool, so that the coil does not freeze and the compressor can go on.',
  ),
  hvac(
    'HSPF',
    'Heating seasonal performance factor: a heat pump’s heat over a season in Btu, divided by the energy it used in watt-hours.',
  ),
  hvac(
    'Inches of Water Column (inH2O)',
    'The measure of small pressures, such as those of ducts and gas lines. 27.7 inH2O are 1 psi.',
  ),
  hvac(
    'Latent Capacity',
    'The part of the cooling that takes moisture out of the air. The temperature does not change by it.',
  ),
  hvac('Liquid Line', 'The line from the condenser to the metering device. It should be full of liquid and feel warm.'),
  hvac('Locked Rotor Amps (LRA)', 'What a motor draws while it does not turn, such as at the first moment of a start.'),
  hvac('Manifold Pressure', 'The gas pressure at the burners, behind the gas valve. It sets how much gas burns.'),
  hvac(
    'Metering Device',
    'Lets just as much liquid into the evaporator as can boil there: a TXV, an electronic valve, a piston or a capillary tube.',
  ),
  hvac(
    'Micron',
    'The measure of deep vacuum. The atmosphere at sea level is 760,000 microns; an evacuation ends below 500.',
  ),
  hvac(
    'Non-Condensables',
    'Gases such as air and nitrogen that do not become liquid in the condenser. They take up its room and raise the head pressure.',
  ),
  hvac('Non-Invasive Test', 'Judges a system by its air and line temperatures, without gauges.'),
  hvac(
    'Power Factor',
    'The share of volts times amps that does work. A clamp meter that measures watts takes it into account.',
  ),
  hvac('psia', 'Pounds per square inch, counted from vacuum: psig plus the pressure of the atmosphere.'),
  hvac('psig', 'Pounds per square inch, counted from the atmosphere, as gauges show it.'),
  ref(
    'Pump Down',
    'A valve in the liquid line closes, and the compressor runs until the low side is nearly empty. Then no liquid can reach it at the next start.',
  ),
  ref('Receiver', 'A tank behind the condenser that holds the liquid which the system does not need at the moment.'),
  hvac('Relative Humidity', 'The moisture in the air as a share of what it could hold at its temperature.'),
  hvac('Reversing Valve', 'Changes the direction of the refrigerant, and with it a heat pump from cooling to heating.'),
  hvac('Saturation Temperature', 'The temperature at which a refrigerant boils and condenses at its pressure.'),
  hvac(
    'SCFM',
    'Standard cubic feet per minute: the airflow as if the air had standard density. Equal SCFM carry equal heat.',
  ),
  hvac(
    'SEER',
    'Seasonal energy efficiency ratio: the cooling over a whole season in Btu, divided by the energy used in watt-hours.',
  ),
  hvac('Sensible Capacity', 'The part of the cooling that lowers the temperature of the air.'),
  hvac(
    'Sensible Heat Ratio (SHR)',
    'Sensible capacity divided by total capacity. 0.75 means that a quarter of the work dries the air.',
  ),
  hvac(
    'Static Pressure',
    'The pressure with which air pushes against the walls of a duct. It shows how much the duct system resists the blower.',
  ),
  hvac(
    'Subcooling',
    'How much colder the liquid line is than the bubble point. It shows whether there is liquid only, and tells the charge of a system with a TXV.',
  ),
  hvac('Suction Line', 'The line from the evaporator to the compressor. It is cold and insulated.'),
  hvac(
    'Superheat',
    'How much warmer the suction line is than the dew point. It shows that no liquid reaches the compressor, and tells the charge of a system with a fixed orifice.',
  ),
  hvac('Temperature Rise', 'How much a furnace warms the air. It must lie in the range on the nameplate.'),
  hvac(
    'Temperature Split',
    'Return air temperature minus supply air temperature. How large it should be depends on the return air: the more humid, the smaller.',
  ),
  hvac('Ton', 'The cooling of a ton of ice that melts in a day: 12,000 Btu/h.'),
  hvac(
    'Total External Static Pressure (TESP)',
    'What ducts, filter and coil together put in the way of the blower. Many blowers are rated for 0.5 inH2O.',
  ),
  hvac(
    'TXV',
    'Thermostatic expansion valve. It opens and closes to keep the superheat steady. Such a system is charged by subcooling.',
  ),
  hvac(
    'Voltage Imbalance',
    'How far the voltages of three phases lie apart. It heats the windings: the app warns when the highest and the lowest differ by more than 2 percent of the mean.',
  ),
  hvac(
    'Wet Bulb',
    'What a thermometer with a wet sock shows in moving air. The drier the air, the further it lies below the dry bulb.',
  ),
];
