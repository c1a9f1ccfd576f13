/**
 * What each form asks, from top to bottom: the question | where its answer is kept (how it is entered, and in which unit)
 * | what can be chosen (what is stored = what is read) | whose projects ask it, if not all. What only follows from another
 * answer has a "+".
 */
export const FORMS = {
  'Project Info': `
Job # | project.title24.project_information.job_number | for title24
Date | project.title24.project_information.job_date (date) | for title24
Rater | project.title24.project_information.rater | for title24
Permit # | project.title24.project_information.permit_number | for title24
Permit Date | project.title24.project_information.permit_date (date) | for title24
Incentive Program | project.title24.project_information.incentive_program | for title24
Refrigerant Charge | project.title24.project_information.refrigerant_charge (tick) | for title24
Airflow | project.title24.project_information.airflow (tick) | for title24
Fan Efficacy | project.title24.project_information.fan_watt (tick) | for title24
Duct Test | project.title24.project_information.duct_test (tick) | for title24
Perform Tune-Up | project.performTuneUp | Yes, No | for redozezu-low-income
Installation Type | project.installationType (segment) | New Construction, Existing Building | for midstream
Installation SEER | project.installationSeer (segment) | 15 = 15.0 SEER, 16 = 16.0 SEER | for midstream
Contractor Name | project.energystar.project_information.contractor_name | for energystar
Contractor Company | project.energystar.project_information.contractor_company | for energystar
Date | project.energystar.project_information.job_date (date) | for energystar
ACCA | project.energystar.project_information.credentialed_acca (tick) | for energystar
Advanced Energy | project.energystar.project_information.credentialed_advanced_energy (tick) | for energystar
NYSERDA | project.energystar.project_information.credentialed_nyserda (tick) | for energystar
Distributor | project.zuz_distributor | for midstream
Program Type | project.program_type | AC = A/C Tune-up, HP = HP Tune-up | for arkansas
Program Type | project.program_type | ACIQ = A/C Tune-up Income Qualified, HPIQ = HP Tune-up Income Qualified, AC = A/C Tune-up, HP = HP Tune-up | for dozevuz
Service/Install Date | project.install_date (date) | for arkansas, dozevuz, vuzo
Service Type | project.service_type | Electric, Gas, Combo | for redozezu-low-income
Service/Install Date | project.install_date (date) | for redozezu-low-income
System Type | project.test_type | AC w/ Propane, AC w/ Natural Gas, AC w/ Electric Resistance Heating, Dual-Fuel HP, All-Electric HP, Geothermal HP | for whole-house
System Type | project.test_type | AC w/ Propane, AC w/ Natural Gas, AC w/ Electric Resistance Heating, Dual-Fuel HP, All-Electric HP, Geothermal HP, Gas Furnace | for iemf
System maintained annually? | project.description_of_use | Yes, No | for arkansas, whole-house
Installation Detail | project.installation_detail | Installation Successful, No Entry - Dogs, No Entry - Indisposed, Reschenduled = Rescheduled | for arkansas
Project Notes | project.notes (lines)
`,
  'Customer Information': `
Company Name | site.customer.name | for cooling, refrigeration, energystar, partner, unit
First Name | site.customer.first_name | not title24, iemf
Last Name | site.customer.last_name | not title24, iemf
Email Address | site.customer.email (email) | not title24, iemf
Phone Number | site.customer.phone (tel) | not title24, iemf
Property Name | site.location.property_name | for arkansas
Billing Address Same as Service Address | site.customer.billing_address_same (tick) | for cooling, furnace, vendor, iemf
Property Owner First Name | site.customer.property_owner_first_name | for iemf
Property Owner Last Name | site.customer.property_owner_last_name | for iemf
Property Owner Email Address | site.customer.property_owner_email (email) | for iemf
Property Owner Phone Number | site.customer.property_owner_phone (tel) | for iemf
Billing Address | site.customer.billing_address | for cooling, furnace, vendor, iemf
Billing Address Line 2 | site.customer.billing_address2 | for cooling, furnace, vendor, iemf
Billing City | site.customer.billing_city | for cooling, furnace, vendor, iemf
Billing State | site.customer.billing_state | 50 from AL to WY | for cooling, furnace, vendor, iemf
Billing Zip Code | site.customer.billing_zip | for cooling, furnace, vendor, iemf
Billing Country | site.customer.billing_country | for cooling, furnace, vendor, iemf
Address | site.location.address | not title24
Address Line 2 | site.location.address2 | not title24, arkansas
Unit Number | site.location.address2 | for arkansas
City | site.location.city | not title24
State | site.location.state | 50 from AL to WY | not title24
Zip Code | site.location.zip (digits) | not title24
County | site.location.county | 75 from Arkansas to Yell | for arkansas
Country | site.location.country | for vendor, vuzo
Primary Contact Same as Customer | site.customer.primary_contact_same (tick) | for dozevuz
First Name | site.customer.first_name_primary | for dozevuz
Last Name | site.customer.last_name_primary | for dozevuz
Email Address | site.customer.email_primary (email) | for dozevuz
Phone Number | site.customer.phone_primary (tel) | for dozevuz
Address | site.customer.address_primary | for dozevuz
Address Line 2 | site.customer.address2_primary | for dozevuz
City | site.customer.city_primary | for dozevuz
State | site.customer.state_primary | 50 from AL to WY | for dozevuz
Zip Code | site.customer.zip_primary (digits) | for dozevuz
Client Name | site.title24.project_information.client_name | for title24
Client Phone | site.title24.project_information.client_phone (tel) | for title24
Client Email | site.customer.email (email) | for title24
Address | site.location.address | for title24
City | site.location.city | for title24
Zip | site.location.zip | for title24
Owner | site.title24.project_information.owner | for title24
Owner Phone | site.title24.project_information.owner_phone (tel) | for title24
`,
  'Building Information': `
Building Type | site.building_type | Single Family, Apartment, Small Business, Industrial | for cooling
Building Type | site.building_type | Single Family, Townhouse, Master Meter, Mobile Home | not cooling, arkansas, dozevuz, vuzo
Square Footage | site.house_square_feet (number) | not title24, arkansas, dozevuz
Year House Built | site.house_year_built (digits) | not title24, arkansas, dozevuz
Building Type | site.building_type | Single Family, Condo, Townhouse, Mobile Home, Multifamily | for dozevuz, whole-house
Building Type | site.building_type | Condo, Townhouse, Mobile Home, Multifamily | for iemf
New Construction | site.new_construction | Yes, No | for dozevuz, vuzo
Has a Basement | site.basement | Yes, No | for redozezu-low-income, dozevuz, vuzo
+ Basement Square Footage | site.basement_sqft (number) | for redozezu-low-income, dozevuz, vuzo
System Type | site.system_type | AC w/ Propane, AC w/ Natural Gas, AC w/ Electric Resistance Heating, Dual-Fuel Heat Pump, All-Electric Heat Pump, Geothermal Heat Pump | for vuzo
Vintage of Home From VIN or Name Plate | site.vintage | pre-1976 = Pre-1976, 1977 to 1997 = 1977-1997, 1998 to present = 1998-Present | for mfg
Do you own or rent? | site.own_or_rent | Own, Rent | for arkansas
+ Received owner approval? | site.owner_approval (tick) | for arkansas
Residence Type | site.residence_type | Duplex, Triplex, Complex, Other | for multi, hes, commercial
Residence Type | site.residence_type | Single Family, Manufactured Home, Multifamily Duplex, Multifamily Triplex, Multifamily Complex | for low-income
Age of the property | site.age_of_property | 9 years or less, 10 years or more | for multi, low-income, hes, commercial
Approximate Sq. Footage | site.approx_sq_footage (number) | for arkansas
Owner Name | site.owner_name | for low-income
Owner Phone | site.owner_phone (tel) | for low-income
Owner Email | site.owner_email (email) | for low-income
Li-HEAP eligible? | site.liheap_eligible | Yes, No | for low-income
Eligibility | site.eligibility | Self Certify, Document, Referral | for low-income
Tenant age over 65? | site.tenant_age_65 | Yes, No | for low-income
Qualify for Health and Safety? | project.qualify_health_safety | Yes, No | for low-income
% Affordable Fair Market rent | site.perc_affordable_rent (number) | for low-income
% HUD Public Housing | site.perc_public_housing (number) | for low-income
% HUD Housing Choice Voucher (Section 8) | site.perc_housing_voucher (number) | for low-income
% USDA Rural Housing | site.perc_rural_housing (number) | for low-income
% Other | site.perc_other (number) | for low-income
Number of units that qualify for health and safety? | site.health_qualified_units (number) | for low-income
Highest utility bill exceeds 10 cents/SqFt? | project.highest_util (tick) | for hes
Building Type | site.commercial_building_type | Assembly, College, Fast Food, Full Menu, Grocery, Health Clinic, Large Office, Lodging, Religious Worship, Retail, School, Small Office | for commercial
Ft² served by system | site.title24.project_information.feet_served_by_system (number) | for title24
Jurisdiction | site.title24.project_information.jurisdiction | for title24
Contractor Verified HVAC Design Report corresponding to this system has been collected from designer or builder. | site.energystar.project_information.hvac_design_report_verified (tick) | for energystar
Area that system serves, per Item 1.4 of HVAC Design Report: | site.energystar.project_information.area_served | whole-house = Whole-house, upper-level = Upper-level, lower-level = Lower-level, other = Other | for energystar
+ Area Served (Other) | site.energystar.project_information.area_served_other | for energystar
House Plan, per Item 1.6 of HVAC Design Report | site.energystar.project_information.house_plan | for energystar
House Plan Design Type | site.energystar.project_information.house_plan_design_type | site-specific = Site-specific design, group-design = Group design # | for energystar
+ Group design # | site.energystar.project_information.house_plan_group_design_number | for energystar
`,
  'Utility Information': `
Account Number | site.customer.account_number | for arkansas, dozevuz, vuzo
Meter ID | site.zuz.customer_meter_id | not dozevuz
Meter | photo meter | not raz, arkansas, dozevuz, vuzo
`,
  'Current Condition': `
Condenser | equipment.condenser_current_condition | Brand New, OK, Needs Cleaning, Needs Replacing | for redozezu-low-income, raz
Condenser | photo pre_condenser | for redozezu-low-income, raz
Evaporator | equipment.evaporator_current_condition | Brand New, OK, Needs Cleaning, Needs Replacing | for redozezu-low-income, raz
Evaporator | photo pre_evaporator | for redozezu-low-income, raz
Filter | equipment.filter_current_condition | Brand New, OK, Needs Cleaning, Needs Replacing | for redozezu-low-income, raz
Filter | photo pre_filter | for redozezu-low-income, raz
Blower | equipment.blower_current_condition | Brand New, OK, Needs Cleaning, Needs Replacing | for redozezu-low-income, raz
Blower | photo pre_blower | for redozezu-low-income, raz
Thermostat | equipment.thermostat_type | Analog, Digital, Programmable = Programmable Digital, Smart | for midstream
Thermostat | photo thermostat | for midstream
Condenser | photo condenser | for midstream
Air Handler / Furnace | photo air_handler | for midstream
Invoice | photo invoice | for midstream
DozidadUzede ID | equipment.dozidaduzede_id | for vendor
DozidadUzede ID | photo dozidaduzede_id | for vendor
Condenser | photo condenser | for vendor
Air Handler / Furnace | photo air_handler | for vendor
Evaporator | photo evaporator | for vendor
`,
  'Corrective Action': `
+ Duct Sealed | project.ductSealed (tick) | not iemf
Duct Sealed | project.ductSealed (tick) | for iemf
+ New Installation & Commissioning Completed | project.installationCompleted (tick) | for midstream
Replaced Filter | project.replacedFilter (tick) | not whole-house, partner
Refrigerant Line Repaired | project.repairedLine (tick) | for iemf
Adjusted Charge | project.adjustedCharge (tick) | not partner
+ Add/Remove | project.addRemoveCharge | add = Add, remove = Remove | not partner
+ Lbs | project.lbsAdjusted (number) | not partner
+ Oz | project.ouncesAdjusted (number) | not partner
Cleaned Evaporator Coils | project.cleanedEvapCoils (tick) | not partner
Cleaned Condenser Coils | project.cleanedCondCoils (tick) | not partner
Combed Condenser Coils | project.combedCondCoils (tick) | not whole-house, partner
Cleaned Blower Compartment | project.cleanedBlower (tick) | not vuzo, partner
Adjusted Fan Speed | project.adjustedFanSpeed (tick) | not whole-house, partner
+ Starting fan speed setting | project.startFanSpeed | low = Low, medium = Medium, high = High | not partner
+ Ending fan speed setting | project.endFanSpeed | low = Low, medium = Medium, high = High | not partner
`,
  'Model & Serial #s': `
Equipment Age | equipment.equipment_age (digits) | for vuzo
Barcode | equipment.system_barcode
Coordinates | shown
AHRI Cert. Ref. # | equipment.ahri_certificate | not vuzo
System Type | equipment.system_type | Split, Heat Only, Package, Mini-split | not commercial, vuzo
System Type | equipment.system_type | Split System, Single Package | for commercial
Make | equipment.condenser_make
Model Number | equipment.condenser_model
Serial Number | equipment.condenser_serial
Condensing Unit | photo condenser_model_serial
Make | equipment.ah_make
Model Number | equipment.ah_model
Serial Number | equipment.ah_serial
Air Handler/Furnace | photo air_handler_model_serial
Make | equipment.evaporator_make
Model Number | equipment.evaporator_model
Serial Number | equipment.evaporator_serial
Evaporator | photo evaporator_model_serial
`,
  'System Profile': `
Home All Electric | equipment.all_electric | Y = Yes, N = No | for midstream, redozezu-low-income, arkansas
Energy Source | equipment.zuz_system_type | Electric, Gas (Natural), None | for midstream, redozezu-low-income
Cooling System | equipment.zuz_cooling_system | Central AC, Fans only, N/A | for midstream, redozezu-low-income
Cooling System | equipment.zuz_cooling_system | Central AC, Heat Pump, Window AC, Mini-split, Fans only, N/A | for arkansas
Rated SEER | equipment.seer_rated (number) | for dozevuz
Rated Capacity | equipment.capacity_rated (capacity0) | for arkansas, dozevuz
Heating System | equipment.zuz_heating_system | Gas, Electric AC with Gas Heat, Electric Resistance, Heat Pump, Unknown, No Existing Equipment | for midstream, redozezu-low-income, raz
Primary Heating System | equipment.primary_heating_system | Gas, Heat Pump, Furnace, BB Resistance, Boiler, Other, Unknown, N/A | for mfg, low-income, hes
Primary Heating System | equipment.primary_heating_system | Gas, Electric Resistance, Heat Pump, Unknown | for multi, commercial
Primary Heating Fuel Type | equipment.primary_heating_fuel_type | Electric, Gas (Natural), Propane, Fuel Oil | for arkansas
Supplemental Heating Fuel Type | equipment.supplemental_heating | None, Electric, Gas (Natural), Propane, Fuel Oil | for arkansas
Domestic Water Heater Fuel Type | equipment.dhw_fuel_type | Electric, Gas (Natural), Propane, Heat Pump | for arkansas
Has Central AC | equipment.central_ac | Yes, No | for dozevuz
House Heating Fuel Type | equipment.house_heating_fuel_type | Gas, Electric | for dozevuz
Heating Equipment Type | equipment.pri_heat_equip_type | Gas Furnace, Gas Boiler | for dozevuz
Water Heating Fuel Type | equipment.dhw_fuel_type | Gas, Electric, Propane, Heat Pump | for dozevuz
System Configuration | equipment.system_type | Split, Heat Only, Package, Mini-split | not commercial, partner
System Configuration | equipment.system_type | Split System, Single Package | for commercial
+ Number of Circuits | equipment.num_of_circuits | 1, 2, 3, 4 | not partner
Outdoor Equipment Type | equipment.outdoor_equipment_type | AC, HP - Reversing Valve Type O = Heat Pump (Type O), HP - Reversing Valve Type B = Heat Pump (Type B) | for vendor
Indoor Equipment Type | equipment.indoor_equipment_type | Furnace, Air Handler | for vendor
 | project.sarnell.system_profile_toggle (segment) | basic = Basic Info, advanced = Advanced | for partner
Make | equipment.condenser_make | for partner
Model Number | equipment.condenser_model | for partner
Serial Number | equipment.condenser_serial | for partner
System Type | equipment.system_type | Split, Heat Only, Package, Mini-split | for partner
Nominal Tonnage | equipment.tonnage_nominal | 32 from .5 = 0.5 (6,000 Btu/h) to 80 = 80 (960,000 Btu/h)
Refrigerant | shown
Nominal Airflow | shown | not refrigeration
Refrigeration Application | shown | for refrigeration
Design Airflow | equipment.airflow_rated (airflow0) | not refrigeration, partner
EPR | equipment.epr (number) | for refrigeration
Target Case Temp | equipment.targets.box_temperature (temperature1) | for refrigeration
DTD | equipment.targets.temperature_difference_evaporator (temperature_differential1) | for refrigeration
Head Pressure Controls Type | equipment.targets.head_pressure_controls | None, Fan Cycling, Fan Speed Control, Air Dampers, Condensor Flooding | for refrigeration
Min. Condensing Temperature | equipment.targets.head_pressure_controls_min_temp (temperature1) | for refrigeration
Min. Condensing Pressure | equipment.targets.head_pressure_controls_min_pressure (pressurece0) | for refrigeration
+ Pressure Differential | equipment.targets.head_pressure_controls_pressure_differential (pressurece0) | for refrigeration
+ Condensor Fan Cut-Out Pressure | shown | for refrigeration
+ Condensor Fan Cut-In Pressure | shown | for refrigeration
SEER | shown | not refrigeration
CTOA | shown | for refrigeration
Metering Device | shown
Heat Type | equipment.heat_type | 90+ Furnace, 80+ Furnace, 70+ Furnace, 90+ Boiler, 80+ Boiler, 70+ Boiler, Heat Pump, Heat Pump w/ Electric Strip, Electric Strip, None | for partner
High Eff./Oversized Evap | equipment.evaporator_high_efficiency (switch) | not refrigeration
+ Superheat | shown
Superheat | equipment.targets.superheat_non_fixed (temperature_differential1)
Subcooling | equipment.targets.subcooling_non_fixed (temperature_differential1)
+ Subcooling | equipment.targets.subcooling_fixed (temperature_differential1)
Total Ext. Static Pres. | equipment.targets.pressure_static_total_external (pressurestatic2) | not refrigeration
Bldg. Leak Rate | project.sarnell.bldg_leak_rate (number) | for partner
Lbs | equipment.lbsFactoryCharge (number) | not partner
Oz | equipment.ouncesFactoryCharge (number) | not partner
Lbs | project.lbsAdjustment (number) | not partner
Oz | project.ozAdjustment (number) | not partner
Retrofit refrigerant used | equipment.retrofitRefrigerant (tick) | not partner
 | equipment.extended_performance_conditions (segment) | AHRI = AHRI Conditions, Custom = Custom Extended | not refrigeration, partner
Outdoor | equipment.outdoor_dry_bulb_rated (temperature1) | not refrigeration, partner
Return Dry Bulb | equipment.temperature_entering_dry_bulb_rated (temperature1) | not refrigeration, partner
Return Wet Bulb | equipment.temperature_entering_wet_bulb_rated (temperature1) | not refrigeration, partner
Rated Capacity | equipment.capacity_rated (capacity0) | not refrigeration, partner
Rated Sensible | equipment.capacity_sensible_rated (capacity0) | not refrigeration, partner
Rated Latent | equipment.capacity_latent_rated (capacity0) | not refrigeration, partner
Rated SHR | equipment.sensible_heat_ratio_rated (number) | not refrigeration, partner
Rated Power | equipment.power_rated (number) | not refrigeration, partner
Rated SEER | equipment.seer_rated (number) | not refrigeration, partner
Heat Type | equipment.heat_type | 90+ Furnace, 80+ Furnace, 70+ Furnace, 90+ Boiler, 80+ Boiler, 70+ Boiler, Heat Pump, Heat Pump w/ Electric Strip, Electric Strip, None | not refrigeration, partner
+ Rated Capacity | equipment.strip_capacity (number) | not refrigeration, partner
+ # of Cells | equipment.num_of_cells | 1 = 1 Cell, 2 = 2 Cells, 3 = 3 Cells, 4 = 4 Cells, 5 = 5 Cells, 6 = 6 Cells | not refrigeration, partner
+ Fuel Type | equipment.fuel_type | Natural Gas, Propane, Oil, Electric | not refrigeration, partner
+ Multi-Stage | equipment.multi_stage_heat_system (switch) | not refrigeration, partner
+ Rated Input | equipment.gas_input_rated_selection | Custom, 35000 = 35,000 Btu/h, 40000 = 40,000 Btu/h, 50000 = 50,000 Btu/h, 60000 = 60,000 Btu/h, 75000 = 75,000 Btu/h, 90000 = 90,000 Btu/h, 100000 = 100,000 Btu/h, 125000 = 125,000 Btu/h, 150000 = 150,000 Btu/h | not refrigeration, whole-house, partner
+ Custom Rated Input | equipment.gas_input_rated (capacity0) | not refrigeration, whole-house, partner
+ Rated Efficiency | equipment.gas_efficiency_rated (number) | not refrigeration, whole-house, partner
+ Rated Output | equipment.gas_output_rated (capacity0) | not refrigeration, whole-house, partner
+ Use manufacturer rated output | equipment.gas_output_rated_custom (tick) | not refrigeration, whole-house, partner
+ Rated Input 1st Stage | equipment.gas_input_rated_low_fire (capacity0) | not refrigeration, whole-house, partner
+ Min Gas Supply Pressure | equipment.gas_supply_pressure_min (pressurestatic2) | not refrigeration, whole-house, partner
+ Max Gas Supply Pressure | equipment.gas_supply_pressure_max (pressurestatic2) | not refrigeration, whole-house, partner
+ Rated Manifold Press. | equipment.gas_manifold_pressure (pressurestatic2) | not refrigeration, whole-house, partner
+ Rated Man. Press. 1st Stage | equipment.gas_manifold_pressure_low_fire (pressurestatic2) | not refrigeration, whole-house, partner
+ Pressure Switch | equipment.gas_pressure_switch (pressurestatic2) | not refrigeration, whole-house, partner
+ Pres. Switch 1st Stage | equipment.gas_pressure_switch_low_fire (pressurestatic2) | not refrigeration, whole-house, partner
+ Min Temp Rise | equipment.gas_temperature_rise_rated_min (temperature_differential1) | not refrigeration, whole-house, partner
+ Max Temp Rise | equipment.gas_temperature_rise_rated_max (temperature_differential1) | not refrigeration, whole-house, partner
+ Rated TESP | equipment.pressure_static_total_external_rated (pressurestatic2) | not refrigeration, whole-house, partner
`,
  'Electrical Information': `
Condensing Unit Phase | equipment.phase | Single, Three
Condensing Unit Nom. Voltage | equipment.voltage_nominal | 208 = 200/208, 240 = 230/240
Air Handler Phase | equipment.phase_ahu | Single, Three
Air Handler Nom. Voltage | equipment.voltage_nominal_ahu | 208 = 200/208, 240 = 230/240
Blower Motor Type | equipment.blower_motor_type | PSC, ECM, X13
+ Electric Strip Phase | equipment.phase_strip | Single, Three
+ Electric Strip Nom. Voltage | equipment.voltage_nominal_strip | 208 = 200/208, 240 = 230/240
Dual Capacitor | equipment.capacitor_run_dual (switch)
Outdoor Fan | equipment.capacitor_run_odf_capacitance (number)
Compressor | equipment.capacitor_run_herm_capacitance (number)
Rated Voltage | equipment.capacitor_run_voltage_outdoor | 370, 440,  = Unknown
Indoor Fan | equipment.capacitor_run_idf_capacitance (number)
Rated Voltage | equipment.capacitor_run_voltage_indoor | 370, 440,  = Unknown
Start Capacitor | equipment.capacitor_start (switch)
+ Start Capacitance | equipment.capacitor_start_capacitance (number)
+ Rated Voltage | equipment.capacitor_start_voltage | 370, 440,  = Unknown
Start Assist | equipment.capacitor_start_assist (switch)
+ Start Assist Make and Model | equipment.capacitor_start_assist_description
`,
  'Installation Information': `
Outdoor Equip. Install Date | equipment.outdoor_equipment_install_date (date) | for vendor
Indoor Equip. Install Date | equipment.indoor_equipment_install_date (date) | for vendor
Line Set Equiv Length | equipment.line_set_length (length1)
Line Set Location | equipment.line_set_location | Attic, Basement = Basement / Crawl Space, Underground
Line Set Lift | equipment.line_set_lift (length1)
+ Location | equipment.equipment_location | Roof, Ground
Liquid Line Diameter | equipment.line_set_liquid_line_diameter | 1/4, 5/16, 3/8, 1/2, 5/8, 3/4, 7/8, 1-1/8
Suction Line Diameter | equipment.line_set_suction_line_diameter | 3/8, 1/2, 5/8, 3/4, 7/8, 1-1/8, 1-1/4, 1-3/8, 1-1/2, 1-5/8, 1-7/8, 2, 2-1/2, 3
Zoned System | equipment.zoned_sytem (switch)
Number of Belts | equipment.belt_count | 1, 2, 3, 4, 5, 6, 7, 8, 9, 10
Belt Size | equipment.belt_size
Return | equipment.filters.0.label
Filters in Return | equipment.filters.0.hasFilter (switch)
Filter Change Date | equipment.filters.0.filterChangeDate (date)
Filter Type | equipment.filters.0.filterType | fiberglass = Fiberglass, pleated = Pleated, pleated40 = Pleated 40, electronic = Electronic, hog-hair = Hog Hair, metal = Metal, electrostatic = Electrostatic, media = Media, hepa = HEPA
Filter Manufacturer | equipment.filters.0.filterManufacturer
Filter Quantity | equipment.filters.0.filterQuantity (digits)
Filter Length | equipment.filters.0.filterSize1 | 26 from 6 to 30
Filter Width | equipment.filters.0.filterSize2 | 31 from 8 to 36
Filter Thickness | equipment.filters.0.filterSize3 | 1, 2, 3, 3.75, 4, 4.25, 5, 6
`,
  'Title 24 Information': `
Heating System Type | equipment.title24.system_information.furnace_or_heat_pump (segment) | furnace = Furnace, heat_pump = Heat Pump
+ Furnace | equipment.title24.system_information.furnace_new_or_existing (segment) | new = New Furnace, existing = Existing Furnace
+ Efficiency | equipment.title24.system_information.furnace_efficiency (amount)
+ Input | equipment.title24.system_information.furnace_input (amount)
+ Output | equipment.title24.system_information.furnace_output (amount)
Condenser | equipment.title24.system_information.condenser_new_or_existing (segment) | new = New Condenser, existing = Existing Condenser
Coil | equipment.title24.system_information.coil_new_or_existing (segment) | new = New Coil, existing = Existing Coil
Ducts | equipment.title24.system_information.ducts_new_or_existing (segment) | new = New Ducts, existing = Existing Ducts
No cooling system present or inoperable | equipment.title24.system_information.no_cooling_system_present (tick)
Asbestos | equipment.title24.system_information.asbestos (tick)
Less than 40 linear feet unconditioned space | equipment.title24.system_information.less_than_40_feet_unconditioned (tick)
New but non accessible | equipment.title24.system_information.new_but_non_accessible (tick)
`,
};

/** The same of the forms that ask about the system under test, and about its customer. */
export const LIVE_FORMS = {
  'System Information': `
System Type | system_type | Split, Package, Mini-split
Nominal Tonnage | tonnage_nominal | 32 from .5 to 80
Refrigerant | shown
Nominal Airflow | shown
Design Airflow | airflow_rated (amount airflow0)
SEER | shown
Metering Device | shown
High-Efficiency Evaporator | evaporator_high_efficiency (switch)
Superheat Target | targets.superheat_non_fixed (amount temperature_differential1)
Subcooling Target | targets.subcooling_non_fixed (amount temperature_differential1)
TESP Target | targets.pressure_static_total_external (amount pressurestatic2)
Condensing Unit Phase | phase | Single, Three
Condensing Unit Voltage | voltage_nominal | 120 = 115/120, 208, 240
Air Handler Phase | phase_ahu | Single, Three
Air Handler Voltage | voltage_nominal_ahu | 120 = 115/120, 208, 240
Blower Motor Type | blower_motor_type | PSC, ECM, X13
 | extended_performance_conditions (segment) | AHRI = AHRI Conditions, Custom = Custom Extended
Outdoor | outdoor_dry_bulb_rated (amount temperature1)
Return Dry Bulb | temperature_entering_dry_bulb_rated (amount temperature1)
Return Wet Bulb | temperature_entering_wet_bulb_rated (amount temperature1)
Rated Airflow | airflow_rated (amount airflow0)
Rated Capacity | capacity_rated (amount capacity0)
Rated Sensible | capacity_sensible_rated (amount capacity0)
Rated Latent | capacity_latent_rated (amount capacity0)
Rated SHR | sensible_heat_ratio_rated (amount)
Line Set Equiv Length | line_set_length (amount length1)
Line Set Location | line_set_location | Attic, Basement, Underground
Line Set Lift | line_set_lift (amount length1)
Liquid Line Diameter | line_set_liquid_line_diameter | 1/4, 5/16, 3/8, 1/2, 5/8, 3/4, 7/8, 1-1/8
Suction Line Diameter | line_set_suction_line_diameter | 3/8, 1/2, 5/8, 3/4, 7/8, 1-1/8, 1-1/4, 1-3/8, 1-1/2, 1-5/8, 1-7/8, 2, 2-1/2, 3
`,
  'Model & Serial #s': `
Barcode | system_barcode
Coordinates | shown
AHRI Cert. Ref. # | ahri_certificate
System Type | system_type | Split, Package
Make | condenser_make
Model Number | condenser_model
Serial Number | condenser_serial
Make | ah_make
Model Number | ah_model
Serial Number | ah_serial
Make | evaporator_make
Model Number | evaporator_model
Serial Number | evaporator_serial
`,
  efficiency: `
Customer Name | customer.name
Email Address | customer.email (email)
Phone Number | customer.phone
Address | location.address
Address Line 2 | location.address2
City | location.city
State | location.state
Zip Code | location.zip (digits)
`,
  title24: `
Project Type | title24.project_type (segment) | aor = AOR, rnc = RNC
Project Name | title24.project_name
Job # | title24.job_number
Date | title24.job_date (date)
Rater | title24.rater
Address | location.address
City | location.city
Zip Code | location.zip (digits)
Ft² served by system | title24.feet_served_by_system (number)
Permit # | title24.permit_number
Permit Date | title24.permit_date (date)
Jurisdiction | title24.jurisdiction
Incentive Program | title24.incentive_program
Client Name | title24.client_name
Client Phone | title24.client_phone (tel)
Owner | title24.owner
Owner Phone | title24.owner_phone (tel)
Refrigerant Charge | title24.refrigerant_charge (tick)
Airflow | title24.airflow (tick)
Fan Efficacy | title24.fan_watt (tick)
Duct Test | title24.duct_test (tick)
Notes | title24.notes (lines)
`,
  energystar: `
Contractor Name | energystar.contractor_name
Contractor Company | energystar.contractor_company
Date | energystar.job_date (date)
Organization credentialed with: | energystar.credentialed (segment) | acca = ACCA, advanced-energy = Advanced Energy, nyserda = NYSERDA
Customer Name | customer.name
Email Address | customer.email (email)
Phone Number | customer.phone
Address | location.address
Address Line 2 | location.address2
City | location.city
State | location.state
Zip Code | location.zip (digits)
Contractor Verified HVAC Design Report corresponding to this system has been collected from designer or builder. | energystar.hvac_design_report_verified (tick)
Area that system serves, per Item 1.4 of HVAC Design Report: | energystar.area_served | whole-house = Whole-house, upper-level = Upper-level, lower-level = Lower-level, other = Other
House Plan, per Item 1.6 of HVAC Design Report | energystar.house_plan
House Plan Design Type | energystar.house_plan_design_type | site-specific = Site-specific design, group-design = Group design #
`,
};
