/*
 * Expands the list in MetricTypes.inl into one enumeration with explicit numbers.
 */
#pragma once

enum class eMetricType {
    NONE = 0,
#define METRIC_TYPE(number, name) name = number,
#include "Classes/Metrics/MetricTypes.inl"
#undef METRIC_TYPE
};
