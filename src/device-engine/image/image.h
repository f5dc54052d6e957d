#pragma once
#include "record.h"

/** The parts of the project's image that are needed all the time. The rest is found from here. */
struct Image {
    Record root;
    Record flows;
    Record constants;
    /** Set where the image had to be unpacked. */
    uint8_t *unpacked;
    uint16_t flowCount;
    uint16_t globalCount;
};

/* Where the lists of the root stand. */
const unsigned ROOT_COLORS = 4;
const unsigned ROOT_FLOWS = 24;
const unsigned ROOT_LANGUAGES = 28;
const unsigned ROOT_STRUCTURES = 36;
const unsigned ROOT_JSON_TEXTS = 44;

const unsigned FLOWS_CONSTANTS = 8;
const unsigned FLOWS_GLOBAL_VARIABLES = 16;

/** A list of the flow's record, by its place there. */
const unsigned FLOW_COMPONENTS = 0;
const unsigned FLOW_LOCAL_VARIABLES = 8;
const unsigned FLOW_INPUTS = 16;
const unsigned FLOW_ASSIGNABLE_PROPERTIES = 40;
const unsigned FLOW_INPUT_TYPES = 48;
/** The number of the CatchError; -1 when there is none. */
const unsigned FLOW_ERROR_CATCHER = 56;

/* What is known of an input. */
const uint8_t INPUT_IS_SEQUENCE = 1;
const uint8_t INPUT_IS_OPTIONAL = 2;
/** What arrives lets the component run, although nothing waits at its sequence inputs. */
const uint8_t INPUT_NEEDS_NO_SEQUENCE = 4;
/** It does so whatever else has arrived. */
const uint8_t INPUT_NEEDS_NOTHING_ELSE = 8;
/** What arrives is converted. */
const uint8_t INPUT_HAS_TYPE = 16;

const unsigned COMPONENT_INPUTS = 4;
const unsigned COMPONENT_PROPERTIES = 12;
const unsigned COMPONENT_OUTPUTS = 20;
const unsigned COMPONENT_ERROR_OUTPUT = 28;
/** What the build has found out about it, and above that the place of "@seqout" among its outputs: no output has the last number. */
const unsigned COMPONENT_FACTS = 30;
/** What the component's kind has written for itself. */
const unsigned COMPONENT_SPECIFIC = 32;

/* What the build knows of a component. */
const unsigned COMPONENT_STARTS = 1;
/** Nothing but the CatchError leads to it. */
const unsigned COMPONENT_HANDLES_ERRORS = 2;
/** It has a sequence input that is used. */
const unsigned COMPONENT_WAITS_FOR_SEQUENCE = 4;
const unsigned COMPONENT_IS_INPUT = 8;
const unsigned COMPONENT_IS_START = 16;
const unsigned COMPONENT_SEQUENCE_OUTPUT_SHIFT = 5;
